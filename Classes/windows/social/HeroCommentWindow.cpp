/*
 * Shows the comments on a hero out of the manager's panel, and sends requests for further pages,
 * another order, a like or a new comment. Events about changed or newly written comments lead to
 * updateWidget(), which fills the list again from the panel. What the player writes is kept in
 * m_words; the edit box holds it during editing, and the layout's label shows it otherwise.
 */
#include "windows/social/HeroCommentWindow.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "messages/Heroes.pb.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LineBox.h"

using namespace engine;

namespace {

constexpr int kLikedAlready = 516, kNothingTyped = 517;
constexpr int kMostCharacters = 50;
const char* const kOrders[] = {"Cbx_Lastest", "Cbx_Recommend"};  // by order type

const StruHeroCommentPanel& panel() {
    return heroComments().getPanel();
}

// Hero and page size come from the panel, so it must already belong to the hero on show.
void askFor(int page, int order) {
    CS21913 request;
    request.set_herotemplateid(panel().m_nHeroTemplateId);
    request.set_pagenum(page);
    request.set_pagesize(panel().m_nPageSize);
    request.set_ordertype(order);
    send(request);
}

}  // namespace

HeroCommentWindow::HeroCommentWindow() : IWindow("HeroCommentWindow") {
    handle({
        {EventId::kShowHeroComments, Opens, [this] { updateWidget(); }},
        {EventId::kHeroCommentsChanged, WhileOpen, [this] { updateWidget(); }},
        {EventId::kHeroCommentWritten, WhileOpen, [this] { updateWidget(); }},
        {EventId::kHeroCommentsClosed, WhileOpen, [this] { BackInDestory(find("MainLyt")); }},
    });
}

void HeroCommentWindow::onLoad() {
    for (const char* way : {"root", "Button_21_0"})
        bindClick(way, [] { PushEvent(EventId::kHeroCommentsClosed); });
    for (int order : {0, 1})
        bindClick(kOrders[order], [this, order] {
            // The box changes at once, before the server has answered. The function given to
            // waitForReply() goes back to the order in the panel, which it reads when it runs, not
            // now.
            showOrder(order);
            askFor(1, order);
            waitForReply([this] { showOrder(panel().m_nOrderType); });
        });
    bindClick("Button_21", [this] { write(); });

    m_comments = GrowingList(TemplateList(*this, "ListView_27", {"Lyt_item"}), GrowingList::kRarelyLong);
    m_comments.list()->setScrollHandler([this](ScrollView*, ScrollView::Event event) {
        // While the list is not whole, its bottom is not yet the end of the comments at hand, so
        // nothing is asked for. The next page follows the panel's number and order: after page 2
        // comes page 3.
        if (event == ScrollView::Event::BounceBottom && m_comments.isWhole() && !panel().m_bNoMore)
            askFor(panel().m_nPageNum + 1, panel().m_nOrderType);
    });

    Widget* place = find("Panel_25");
    EditBox* box = createLineBox(place->getContentSize(), kMostCharacters);
    box->getField()->setName("words");
    box->setAnchorPoint({0, 0});
    box->setDelegate(this);
    place->addChild(box);
    // The layout's own text serves as the hint, so it must be read before showWords() replaces it
    // for the first time.
    m_hint = find<Text>("Label_26")->getString();
    m_words.clear();
}

// The box is for writing only. Before and afterwards the words stand in the layout's text.
void HeroCommentWindow::editBoxEditingDidBegin(EditBox* box) {
    box->setText(m_words);
    setText("Label_26", "");
}

void HeroCommentWindow::editBoxEditingDidEnd(EditBox* box) {
    // The words have to be taken over before the next line empties the box.
    showWords(box->getText());
    box->setText("");
}

// With empty words the label shows the hint but m_words stays empty, so write() cannot take the
// hint for a comment.
void HeroCommentWindow::showWords(const std::string& words) {
    m_words = words;
    setFittingText("Label_26", words.empty() ? m_hint : words);
}

void HeroCommentWindow::updateWidget() {
    setText("lbl_HeroName", panel().m_strHeroName);
    showOrder(panel().m_nOrderType);
    std::vector<Comment> comments = panel().m_vecPopular;
    comments.insert(comments.end(), panel().m_vecComment.begin(), panel().m_vecComment.end());
    // The function holds its own copy of the comments, because rows may be made after this method
    // has returned and its vector is gone.
    m_comments.fill(int(comments.size()),
                    [this, comments](const Form& row, int i) { fillIn(row, comments[size_t(i)]); });
}

void HeroCommentWindow::fillIn(const Form& row, const Comment& comment) {
    row.setShown("Image_12", comment.m_bPopular);
    row.setFittingText("Lbl_Name", comment.m_strRoleName);
    row.setText("Lbl_Lv", "Lv." + std::to_string(comment.m_nRoleLevel));
    row.setText("Lbl_Name_0", comment.m_strComment);
    row.setText("Label_20", comment.m_nLikeCount);
    row.find("Button_19")->setBright(!comment.m_bLiked);
    row.bindClick("Button_19", [this, comment] { like(comment); });
}

void HeroCommentWindow::showOrder(int order) {
    for (int i : {0, 1}) {
        auto* box = find<CheckBox>(kOrders[i]);
        // Every order other than 1 counts as 0, so exactly one box is chosen. That one takes no
        // touches, which keeps the player from unchecking it or asking for the same order again.
        const bool isChosen = (i == 1) == (order == 1);
        box->setSelected(isChosen);
        box->setTouchEnabled(!isChosen);
    }
}

// It counts as liked from now on, whatever the server says.
void HeroCommentWindow::like(const Comment& comment) {
    if (comment.m_bLiked) return WidgetTip::ShowTip(kLikedAlready);
    CS21917 request;
    // The id goes into the request before updateWidget() fills the rows again. The comment belongs
    // to the click handler of a row and must not be read once that handler may have been replaced.
    request.set_commentid(comment.m_llId);
    heroComments().SetLiked(comment.m_llId, comment.m_nLikeCount);
    updateWidget();
    send(request);
}

void HeroCommentWindow::write() {
    if (m_words.empty()) return WidgetTip::ShowTip(kNothingTyped);
    CS21915 request;
    request.set_herotemplateid(panel().m_nHeroTemplateId);
    request.set_comment(m_words);
    showWords("");
    send(request);
    // showWords("") has already emptied m_words, so the words to put back are taken from the
    // request.
    waitForReply([this, words = request.comment()] { showWords(words); });
}
