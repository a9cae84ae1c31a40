/*
 * Lets the player trade chosen fragments and gold for a hero of a chosen quality. The window has
 * two levels, told apart by m_quality: at -1 the quality buttons are shown, otherwise the bag with
 * the picker. choose() goes down a level and loads the price, goBack() goes up again or leaves.
 * compound() only checks and sends; the hero appears when kHeroCompounded arrives, which runs
 * showResult() and then refreshes bag and reminders. clearResult() undoes the display before the
 * next choice.
 */
#include "windows/hero/HeroCompoundWindow.h"

#include "messages/Heroes.pb.h"
#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/HeroEvents.h"
#include "tables/GrowthTables.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Pictures.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/HowToPanel.h"

namespace {

enum TextId { kAsFragments = 165, kTooFew = 166 };
enum Quality { kBlue = 3, kPurple = 4, kOrange = 5 };

// The quality does more than tell the buttons apart: it is the key into HeroCompoundData, the last
// part of the panel's name in qualityPanel(), and the number sent to the server.
struct QualityButton {
    const char* name;
    int quality;
    int effect;
};
constexpr QualityButton kQualities[] = {
    {"herocompound/compound/1", kBlue, 1066},
    {"herocompound/compound/2", kPurple, 1067},
    {"herocompound/compound/3", kOrange, 1065},
};

}  // namespace

HeroCompoundWindow::HeroCompoundWindow() : IWindow("HeroCompoundWindow") {
    fillScreen();
    handle({
        {EventId::kShowHeroCompound, Opens, [this] { showReminders(); }},
        {EventId::kHeroCompounded, WhileOpen,
         [this](const Params& params) {
             showResult(params.number(0), params.flag(1));
             showBag();
             showReminders();
         }},
        {EventId::kCloseHeroCompound, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroCompoundWindow::onLoad() {
    bindClick("herocompound/back", [this] { goBack(); });
    bindClick("herocompound/compound", [this] { compound(); });
    bindHowToPanel(*this, "herocompound");
    for (const QualityButton& button : kQualities) {
        bindClick(button.name, [this, quality = button.quality] {
            choose(quality);
            if (quality == kOrange) heroes().SetOrangeHeroCompoundClick();
            if (quality != kBlue) GuideSystem::m_pMySelf->Next();
        });
        CreateEffectNode(button.effect, 0, find(button.name));
    }

    // These functions read m_quality and m_needed when they are called, so the picker is loaded
    // once and serves whichever quality is chosen later. For purple, 4, it lists items of quality
    // 3.
    FragmentPicker::Wishes wishes;
    // The fragments of blue heroes are green, and so on.
    wishes.isListed = [this](const ItemData& item) { return item.m_nQuality == m_quality - 1; };
    wishes.onTouch = [this] { clearResult(); };
    wishes.onAdd = [this](bool) { showProgress(); };
    wishes.onRemove = [this] { showProgress(); };
    // The guide moves on when a touch ends with enough fragments chosen, not at each one added.
    wishes.onTouchEnd = [this] {
        if (m_fragments.total() >= m_needed) GuideSystem::m_pMySelf->Next();
    };
    m_fragments.load(find<engine::ScrollView>("herocompound/bag/list"), std::move(wishes));
}

void HeroCompoundWindow::onTick() {
    if (GuideSystem::m_pMySelf->IsGuiding()) m_fragments.jumpToTop();  // where the finger points
}

void HeroCompoundWindow::onClose() {
    m_fragments.unload();
    // The next opening has to begin with the choice of a quality, and goBack() and compound()
    // recognise that state by the -1.
    m_quality = -1;
    m_needed = m_gold = 0;
}

void HeroCompoundWindow::showReminders() {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    setShown("herocompound/tish/blue", heroes.IsCanBlueHeroCompound());
    setShown("herocompound/tish/purple", heroes.IsCanPurpleHeroCompound());
    setShown("herocompound/tish/orange", heroes.IsCanOrangeHeroCompound());
}

// For purple this gives herocompound/info/qua/4. Call it only while a quality is chosen; the
// callers check for -1 or have just set one.
std::string HeroCompoundWindow::qualityPanel() const {
    return "herocompound/info/qua/" + std::to_string(m_quality);
}

void HeroCompoundWindow::choose(int quality) {
    m_quality = quality;
    const HeroCompoundData* row = TDataManager<HeroCompoundData>::m_pMySelf->GetDataByID(quality);
    // Without a row in the table the need is 0, which compound() takes as a reason to refuse, not
    // as a gift.
    m_needed = row ? row->m_nFragments : 0;
    m_gold = row ? row->m_nGold : 0;
    setShown("herocompound/compound/panel", false);
    setShown("herocompound/bag", true);
    setShown(qualityPanel(), true);
    showBag();
}

void HeroCompoundWindow::goBack() {
    if (m_quality == -1) {
        if (!returnThroughLink()) PushEvent(EventId::kShowFusion);
        return;
    }
    // The result must be cleared and the panel hidden while m_quality still holds the choice,
    // since both find the panel by it. That is why it is reset last.
    clearResult();
    setShown(qualityPanel(), false);
    setShown("herocompound/bag", false);
    setShown("herocompound/compound/panel", true);
    showReminders();
    m_quality = -1;
}

// The bag

void HeroCompoundWindow::showBag() {
    // The picker's limit follows the quality, so it is set before the list is shown.
    m_fragments.setMost(m_needed);
    m_fragments.show();
    setShown("herocompound/bag/empty", m_fragments.items().empty());
    setText("herocompound/amount", (long long)m_fragments.owned());
    setText("herocompound/money", m_gold);
    showProgress();
}

void HeroCompoundWindow::showProgress() {
    const int64_t chosen = m_fragments.total();
    // With 12 of 30 fragments the bar stands at 40. When nothing is known to be needed it stays
    // empty, and there is no division by zero.
    setPercent("herocompound/progress", m_needed > 0 ? float(chosen) * 100 / float(m_needed) : 0);
    setText("herocompound/progress/num", std::to_string(chosen) + "/" + std::to_string(m_needed));
}

void HeroCompoundWindow::compound() {
    if (m_quality == -1) return;
    // Fragments are checked before gold, so a player who lacks both hears about the fragments.
    if (m_needed == 0 || m_fragments.total() < m_needed) return WidgetTip::ShowTip(kTooFew);
    if (!canPayGold(m_gold)) return;
    CS21905 request;
    request.set_quility(PB_Quality(m_quality));
    for (auto [itemId, count] : m_fragments.chosen()) {
        // Entries with a count below 1 are left out of the request.
        if (count < 1) continue;
        PB_Item* item = request.add_composeitems();
        item->set_templateid(itemId);
        item->set_amount(count);
    }
    send(request);
}

// Who has come

void HeroCompoundWindow::showResult(int templateId, bool isItems) {
    const HeroItemData* hero = heroes().GetDataById(templateId);
    // An answer may arrive after the player has gone back to the choice of quality. There is no
    // panel to show it in then, so it is dropped.
    if (!hero || m_quality == -1) return;
    // This has to precede the lines below: it removes the previous hero and his effects, but it
    // also shows the descriptions and the shadow again, which are hidden next.
    clearResult();
    const Form quality = part(qualityPanel());
    quality.setShown("herocompound/info/qua/des", false);
    quality.setShown("herocompound/info/qua/des2", false);
    setShown("herocompound/hero/shadow", false);
    CreateEffectBodyEx(1063, find("herocompound/effect/back"));
    CreateEffectBodyEx(1064, find("herocompound/effect/front"));
    showFigure(find("herocompound/hero/ani"), hero, hero->m_fScale);

    setShown("herocompound/info/name/bg", true);
    showHeroName(*this, "herocompound/info/name", hero);
    replacePicture(*this, "herocompound/info/profession", professionIcon(hero->m_nProfession));
    showLargeStars(find("herocompound/star"), 1, 0);
    setText("herocompound/info/apt", hero->m_nAptitude);

    setShown("herocompound/fragment/des", isItems);
    // A hero who was there already has become fragments, and their number is told. For a new one
    // the window of his friends follows after 1.6 seconds, leaving time to see him.
    if (isItems)
        setText("herocompound/fragment/des_t", langText(kAsFragments, hero->m_nSoulCount));
    else
        after(1.6f, [templateId] { PushEvent(EventId::kShowHeroUnionActive, templateId); });
}

void HeroCompoundWindow::clearResult() {
    for (const char* place : {"herocompound/effect/back", "herocompound/effect/front",
                              "herocompound/hero/ani", "herocompound/star"})
        find(place)->removeAllChildren();
    setShown("herocompound/hero/shadow", true);
    setShown("herocompound/info/name/bg", false);
    setShown("herocompound/fragment/des", false);
    // The lines above work on either level of the window; the descriptions belong to a quality's
    // panel and need one to be chosen.
    if (m_quality == -1) return;
    const Form quality = part(qualityPanel());
    quality.setShown("herocompound/info/qua/des", true);
    quality.setShown("herocompound/info/qua/des2", true);
}
