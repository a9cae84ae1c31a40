/*
 * Lets the player choose one of today's clone bosses and join a team against it. The candidates
 * come from clones(), and InitPanel() draws one panel for each. A tap on a panel goes to select(),
 * which shows the buttons that fit whether the player owns that hero. These lead to join(), which
 * checks hero or coupon and then sends one of two requests with the hero's id. The only state of
 * the window used here is the index of the chosen boss, negative as long as there is none.
 */
#include "windows/adventure/CloneBattleLobbyWindow.h"

#include "messages/CloneBattle.pb.h"
#include "state/CloneBattleManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/MediaTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Texts.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/CloneLabels.h"
#include "windows/hero/HowToPanel.h"

namespace {

// The layout has this many panels; candidates beyond the sixth aren't shown.
constexpr int kBosses = 6;
constexpr int kCoupon = 2521;  // a looking glass
constexpr int kChosen = 3054;
// The glow gets this tag so that markSelected(false) can find and remove it later without keeping
// a pointer.
constexpr int kChosenTag = 798;
const engine::Color3B kChosenColor{251, 238, 99};
const engine::Color3B kOtherColor{41, 217, 243};
enum TextId { kNotice = 57, kReflectionOf = 440, kPayWithCoupon = 445, kNoCoupon = 446 };

const char* const kBoss = "clonebattlelobby/boss/";

// Any index outside the list gives -1, including the negative one that stands for no choice. With
// four candidates, the panels 4 and 5 get -1.
int bossAt(int index) {
    const std::vector<int>& bosses = clones().m_vecCandidateHero;
    return index >= 0 && index < int(bosses.size()) ? bosses[size_t(index)] : -1;
}

int coupons() {
    return int(items().GetItemAmount(kCoupon));
}

}  // namespace

// Opening draws purses and bosses. Afterwards the two are renewed separately: a change of the
// player touches only the purses, a change of the lobby only the panels.
CloneBattleLobbyWindow::CloneBattleLobbyWindow() : IWindow("CloneBattleLobbyWindow") {
    handle({
        {EventId::kShowCloneBattleLobby, Opens,
         [this] {
             showPurses(*this, "clonebattlelobby");
             InitPanel();
         }},
        {EventId::kCloneBattleLobbyChanged, WhileOpen, [this] { InitPanel(); }},
        {EventId::kCloseCloneBattleLobby, WhileOpen, [this] { Destroy(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { showPurses(*this, "clonebattlelobby"); }},
    });
}

void CloneBattleLobbyWindow::onLoad() {
    bindClick("clonebattlelobby/back", [this] { leave(); });
    bindHowToPanel(*this, "clonebattlelobby");
    bindPurses(*this, "clonebattlelobby", GetWindowName());
    setText("clonebattlelobby/coupon", "x" + std::to_string(coupons()));
}

// Can run repeatedly while the window is open, so panels are shown as well as hidden and the old
// figure is removed before the new one is added. The selection isn't touched here.
void CloneBattleLobbyWindow::InitPanel() {
    for (int i = 0; i < kBosses; ++i) {
        const HeroItemData* hero = heroes().GetDataById(bossAt(i));
        const Form panel = part(numbered(kBoss, i));
        panel.widget()->setVisible(hero);  // there may be fewer today
        if (!hero) continue;
        engine::Widget* place = panel.find("clonebattlelobby/boss/skeleton");
        place->removeAllChildren();
        // A negative display avatar means that the hero has none of his own for display, and the
        // ordinary avatar is taken.
        const int avatar = hero->m_nDisplayAvatarId < 0 ? hero->m_nAvatarId : hero->m_nDisplayAvatarId;
        showFigure(place, TDataManager<AvatarData>::m_pMySelf->GetDataByID(avatar));
        panel.setText("clonebattlelobby/boss/name", langText(kReflectionOf) + hero->m_strName);
        ::bindClick(panel.widget(), [this, i] { select(i); });
        // Both groups hold buttons of the same names, one for players who own the hero and one for
        // those who don't. The buttons are therefore searched within each group, and both get the
        // same actions; join() makes the difference.
        for (const char* offer : {"clonebattlelobby/boss/have", "clonebattlelobby/boss/nothave"}) {
            const Form buttons = panel.part(offer);
            buttons.bindClick("clonebattlelobby/boss/team", [this] {
                join([](int heroId) {
                    CS24205 request;
                    request.set_heroid(heroId);
                    send(request);
                });
            });
            buttons.bindClick("clonebattlelobby/boss/quick", [this] {
                join([](int heroId) {
                    CS24207 request;
                    request.set_heroid(heroId);
                    send(request);
                });
            });
        }
    }
}

// The order matters, because markSelected() works on m_nSelectedBoss: the old panel must be
// cleared before the index changes, or it would keep its glow and its buttons.
void CloneBattleLobbyWindow::select(int boss) {
    markSelected(false);
    m_nSelectedBoss = boss;
    markSelected(true);
}

void CloneBattleLobbyWindow::markSelected(bool on) {
    // Before the first choice there is no panel to clear.
    if (m_nSelectedBoss < 0) return;
    const Form panel = part(numbered(kBoss, m_nSelectedBoss));
    // The chosen panel takes no further taps itself until another one is chosen, so the same boss
    // can't be selected twice in a row.
    panel.widget()->setTouchEnabled(!on);
    panel.widget()->setBright(!on);
    panel.setTextColor("clonebattlelobby/boss/name", on ? kChosenColor : kOtherColor);
    // Ownership decides which group appears, and a panel that isn't chosen shows neither.
    const bool hasHero = heroes().IsHaveHeroByTemplateId(bossAt(m_nSelectedBoss));
    panel.setShown("clonebattlelobby/boss/have", on && hasHero);
    panel.setShown("clonebattlelobby/boss/nothave", on && !hasHero);
    if (!on) return panel.widget()->removeChildByTag(kChosenTag);
    // If the effect can't be created, the panel is still chosen, only without its glow.
    if (engine::Node* glow = CreateEffectNode(kChosen, 0, panel.widget())) glow->setTag(kChosenTag);
}

// The parameter hides the method's own name: join(boss) in here calls the given function, which
// sends the request. An owned hero joins at once. Without him the player needs at least one coupon
// and must confirm; with none he gets a tip and nothing is sent.
void CloneBattleLobbyWindow::join(const std::function<void(int)>& join) {
    const int boss = bossAt(m_nSelectedBoss);
    if (heroes().IsHaveHeroByTemplateId(boss)) return join(boss);
    if (coupons() < 1) return WidgetTip::ShowTip(kNoCoupon);
    // Function and boss are copied into the answer, because the box may be confirmed after this
    // method has returned and its parameters are gone.
    WidgetMessageBox::DoModal(kNotice, kPayWithCoupon, MessageBoxType::ConfirmCancel,
                              [join, boss] { join(boss); });
}

// The window closes through the handler of the pushed event. A close event from elsewhere runs
// only that handler, without leaveClones(), which belongs to the back button.
void CloneBattleLobbyWindow::leave() {
    PushEvent(EventId::kCloseCloneBattleLobby);
    leaveClones({3, 0, 1, 2});
}
