/*
 * Offers gold for diamonds and shows what a purchase has brought. The events carry the offer, from
 * which showOffer() picks the panel and remembers the cost; buy() checks that cost and sends the
 * request. The answer comes back as an event, upon which the offer is redrawn and the gain is read
 * from the local player's data. A single purchase lets copies of hidden marks fly over the window,
 * while several open a panel with a line for each kind of luck and a sentence with the total.
 */
#include "windows/shop/BuyGoldWindow.h"

#include "engine/Actions.h"
#include "messages/Session.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/Purse.h"

using namespace engine;

namespace {

constexpr int kTimesLeft = 210;
enum Effects { kSparks = 3065, kRays = 1262, kNoOrOneLuck = 3071, kTwoLucks = 3072, kAllLucks = 3073 };

const char* const kPanels[] = {"Image_buy", "Image_buy_notimes", "Image_buy_needbuy"};

// The lines of a series: the first one's place on the panel, and the way to the next.
constexpr float kLineX = 481, kFirstLine = 300, kLineStep = 45;

// Words may stand side by side, or each in the one before.
void collectWords(const Widget* sentence, std::vector<Widget*>& words) {
    // Depth first: a word is stored before those inside it, which gives the reading order for
    // either layout. The sentence itself is not in the list.
    for (const Ref<Node>& child : sentence->getAddedChildren())
        if (auto* word = dynamic_cast<Widget*>(child.get())) {
            words.push_back(word);
            collectWords(word, words);
        }
}

}  // namespace

BuyGoldWindow::BuyGoldWindow() : IWindow("BuyGoldWindow") {
    handle({
        {EventId::kShowBuyGold, Opens, [this](const Params& offer) { showOffer(offer); }},
        {EventId::kShowNeedGold, Opens,
         [this](const Params& offer) {
             // The order matters: showOffer() chooses a panel of its own, which the next call then
             // replaces.
             showOffer(offer);
             showPanel("Image_buy_needbuy");
         }},
        {EventId::kGoldBought, WhileOpen,
         [this](const Params& offer) {
             showOffer(offer);
             showGain(localPlayer().getPbBuyGold());
         }},
        {EventId::kCloseBuyGold, WhileOpen,
         [this] {
             PushEvent(EventId::kMissionRewardClosed);
             BackInDestory(find("Panel_middle_root"));
         }},
        {EventId::kRemoveBuyGold, WhileOpen, [this] { Destroy(); }},
    });
}

void BuyGoldWindow::onLoad() {
    // These are patterns to be cloned. fly() and showSeries() make their copies visible and leave
    // the patterns hidden.
    for (const char* model : {"Image_critical_icon", "Image_releay_gold_icon", "Image_62"})
        setShown(model, false);
    // Kept now because showSeries() moves the sentence, after which the layout's own height could
    // no longer be read from it.
    m_sentenceY = find("Label_54")->getPositionY();
    bindClick("Panel_empty", [] { PushEvent(EventId::kCloseBuyGold); });
    part("Image_buy").bindClick("Button_buy", [this] { buy(1); });
    part("Image_buy").bindClick("Button_buy_10", [this] { buy(10); });
    part("Image_buy_notimes").bindClick("Button_buy", [] {
        askForRecharge();
        PushEvent(EventId::kRemoveBuyGold);
    });
    part("Image_buy_needbuy").bindClick("Button_buy", [] { askForGold(); });
    // A tap clears away the lines and effects that showSeries() has added, and hides the whole
    // result.
    bindClick("Panel_53", [this] {
        find("Panel_53")->removeAllChildren();
        setShown("lyt_series_root", false);
    });
}

void BuyGoldWindow::showPanel(const std::string& name) {
    for (const char* panel : kPanels)
        setShown(panel, panel == name);
}

void BuyGoldWindow::showOffer(const Params& offer) {
    const int bought = offer.number(0), most = offer.number(1);
    m_cost = offer.number(2);
    const std::string panel = bought < most ? "Image_buy" : "Image_buy_notimes";
    showPanel(panel);
    // With 3 of 10 bought, the text gets 7 and 10. When none are left, the same label on the other
    // panel is filled.
    part(panel).setText("Label_buy_times", langText(kTimesLeft, most - bought, most));
    setText("Label_diamond_value", m_cost);
    setText("Label_gold_value", offer.number(3));
    placeInRow({find("Image_diamond"), find("Label_diamond_value"), find("Image_convert"),
                find("Image_gold_icon"), find("Label_gold_value")},
               10);
}

void BuyGoldWindow::buy(int times) {
    // When the payment check fails, the window removes itself and no request goes out.
    if (!canPayDiamonds(m_cost)) return PushEvent(EventId::kRemoveBuyGold);
    CS21021 request;
    request.set_buytimes(times);
    send(request);
}

// Not every server says how many purchases it has answered.
static int64_t timesOf(const SC21022& purchase) {
    if (purchase.buytimes() > 0) return purchase.buytimes();
    int64_t times = 0;
    // Without a number from the server, the counts of the kinds are added up: 7, 2 and 1 make 10.
    // An empty list still counts as one purchase.
    for (const PB_BuyGoldCritMultiple& luck : purchase.critmultiples())
        times += luck.count();
    return std::max<int64_t>(times, 1);
}

void BuyGoldWindow::showGain(const SC21022& purchase) {
    if (timesOf(purchase) != 1) return showSeries(purchase);
    // A multiple is shown just when the answer holds exactly one kind of luck and that is above 1;
    // otherwise the gold flies alone.
    const int multiple = purchase.critmultiples_size() == 1 ? purchase.critmultiples(0).goldmode() : 1;
    if (multiple > 1) fly("Image_critical_icon", "Image_critical_value", multiple);
    fly("Image_releay_gold_icon", "BitmapLabel_releay_gold_value", purchase.gaingoldamount());
}

// A copy of the mark falls to (0, 0) of the box, waits to be read and rises away.
void BuyGoldWindow::fly(const std::string& name, const std::string& label, int number) {
    Widget* model = find(name);
    Widget* mark = model->clone();
    Form(mark).setText(label, number);
    placeBehind(mark, Form(mark).find(label));
    // Moves the mark left by half the width of its number, which stands behind it: a label 80 wide
    // puts the mark at x = -40.
    const Vec2 place(-Form(mark).find(label)->getContentSize().width / 2, 0);
    mark->setVisible(true);
    // Lets the fading below reach the number too, which is a child of the mark.
    mark->setCascadeOpacity(true);
    mark->setScale(3);
    mark->setPosition(place + Vec2(0, 60));
    find("Panel_middle_root")->addChild(mark, model->getLocalZ());
    mark->runAction(sequence({spawn({scaleTo(0.05f, 1), moveTo(0.05f, place)}), delay(0.5f),
                              moveTo(0.5f, place + Vec2(0, 50)), removeSelf()}));
    // Runs beside the sequence above. Falling takes 0.05 s and waiting 0.5 s, so fading starts at
    // 0.55 s, together with the rise, and both end at 1.05 s. The mark then removes itself.
    mark->runAction(sequence({delay(0.55f), fadeOut(0.5f)}));
}

void BuyGoldWindow::showSeries(const SC21022& purchase) {
    constexpr float kUntilShown = 0.33f;  // the sparks come first
    const auto appear = [](Widget* widget) {
        widget->setVisible(false);
        widget->runAction(sequence({delay(kUntilShown), show()}));
    };
    auto* panel = find("Panel_53");
    // Drops what an earlier series has left, so that its lines do not lie under the new ones.
    panel->removeAllChildren();
    CreateEffectNode(kSparks, 0, panel);
    setShown("lyt_series_root", true);
    setMask("Lyt_Mask", true);
    // The rays follow the sparks after 0.25 s, and the mask is lifted after 0.5 s, by when the
    // lines and the sentence have appeared.
    panel->runAction(sequence({delay(0.25f), call([panel] { CreateEffectNode(kRays, 0, panel); }),
                               delay(0.25f), call([this] { setMask("Lyt_Mask", false); })}));

    // One kind of result alone is no news.
    int lines = 0;
    for (const PB_BuyGoldCritMultiple& luck : purchase.critmultiples()) {
        // Standard results get no line either, but they still count in the total that the sentence
        // tells.
        if (purchase.critmultiples_size() == 1 || luck.goldmode() == gain_gold_momde_standard) continue;
        Widget* line = find("Image_62")->clone();
        Form row(line);
        row.setShown("Image_63", luck.goldmode() == gain_gold_momde_crit_2);
        row.setShown("Image_64", luck.goldmode() == gain_gold_momde_crit_5);
        row.setShown("Image_65", luck.goldmode() == gain_gold_momde_crit_10);
        row.setText("BitmapLabel_67", luck.goldmode());
        row.setText("Label_64", luck.count());
        // The counter grows just for lines really shown, so skipped kinds leave no gaps: the lines
        // stand at 300, 255 and 210.
        line->setPosition({kLineX, kFirstLine - kLineStep * float(lines++)});
        panel->addChild(line, 2);
        appear(line);
    }
    // Chosen after the loop because it depends on how many lines were shown: none or one, two, or
    // more.
    CreateEffectNode(lines < 2 ? kNoOrOneLuck : lines == 2 ? kTwoLucks : kAllLucks, 1, panel);

    Form sentence = part("Label_54");
    sentence.setText("Label_54_0", timesOf(purchase));
    sentence.setText("Label_54_0_2", purchase.gaingoldamount());
    std::vector<Widget*> words;
    collectWords(sentence.widget(), words);
    // Two layouts are served. If the sentence is itself a text, each word is placed behind the one
    // before, beginning with the sentence; if it is a mere container, its words are set out in a
    // row.
    if (dynamic_cast<Text*>(sentence.widget())) {  // it begins where it stands, and holds the others
        Widget* before = sentence.widget();
        for (Widget* word : words) {
            placeBehind(before, word, 0);
            before = word;
        }
    } else {
        placeInRow(words, 8);
    }
    constexpr float kWithoutLines = 11;
    // The sentence is the layout's own widget, not a copy, so its height is set each time, also
    // back to the saved one after a series without lines.
    sentence.widget()->setPositionY(lines > 0 ? m_sentenceY : kWithoutLines);
    appear(sentence.widget());
}
