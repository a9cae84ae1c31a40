/*
 * Runs the adventure map: the two modes, the chapter arrows, the star chests and the diamonds
 * around a WorldMap. changeChapter and onChangeType send the map to a chapter; its callback
 * arriveAt sets m_curChapter, offers the tutorials and pushes kJourneyChapterChanged, on which
 * updateShow redraws title, chests, arrows and tips. The mode is kept in the journey state rather
 * than here, and lookups with JourneyType::Current depend on it, so it has to be switched before
 * anything is redrawn for the other mode.
 */
#include "windows/adventure/JourneyWindow/JourneyWindow.h"

#include "engine/Director.h"
#include "messages/Journey.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/EquipItemManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/SkeletonCache.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/GrowthTables.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/RewardPopBox.h"
#include "ui/RewardShowBox.h"
#include "ui/WindowTopTitle.h"
#include "windows/adventure/JourneyWindow/WorldMap.h"

using namespace engine;

namespace {

enum TextId { kFromLevel = 131, kStars = 156 };
enum Effects { kToPrevious = 1009, kToNext = 1010, kDiamondsTaken = 1243, kPassReward = 3096 };

constexpr int kChests = 3;
const Vec2 kChestPlaces[kChests] = {{-81, 16}, {0, 16}, {87, 16}};  // from the middle of what holds them
// The values index the columns of kChestEffects and the entries of kPopBoxStates, so the order of
// all three must agree. The second chest, when earned, takes effect kChestEffects[1][1] = 1176 and
// the box state Ready.
enum ChestState { NotEarned, Earned, Taken };
constexpr int kChestEffects[kChests][3] = {{1173, 1174, 1179}, {1175, 1176, 1180}, {1177, 1178, 1181}};
constexpr RewardGetState::eRewardGetState kPopBoxStates[] = {RewardGetState::NotYet, RewardGetState::Ready,
                                                             RewardGetState::NoButton};

bool isNormal() {
    return journey().getCurrentJourneyType() == JourneyType::Normal;
}

// `which` counts from 1.
ChestState stateOf(const JourneyGroupData& chapter, int which) {
    // A chest costs one star per stage times its number: with 10 stages the three need 10, 20 and
    // 30 stars.
    const int stages = int(chapter.m_vecStageId.size());
    if (journey().getGroupStarNum(chapter.m_nId, JourneyType::Current) < stages * which) return NotEarned;
    const auto* state = journey().getJourneyGroupState(chapter.m_nId, JourneyType::Current);
    // Without a state there is no record of a chest taken, so enough stars alone make it earned.
    if (!state) return Earned;
    const std::vector<int>& taken = state->m_vecReceivedChest;
    return std::count(taken.begin(), taken.end(), which) ? Taken : Earned;
}

// The tutorials that may begin on the map. Of several the first one runs.
struct MapGuide {
    int type;
    // A plain function pointer, so the conditions in the table cannot capture anything; apart from
    // the chapter they get, they read global state.
    bool (*isDue)(int chapter);
};

bool canFuseGreenEquipment() {
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    const EquipFuseData* fuse = equipment.getFuseData(2, 1);
    // The null test stands first because the cost is read from the fuse data. Six free pieces and
    // the gold are both required.
    return fuse && equipment.getFreeEquipItemByQulity(2).size() >= 6 &&
           localPlayer().GetPlayerGold() >= fuse->m_nCost;
}

bool hasFirstDiamonds() {
    const JourneySingleData* stage = journey().getJourneySingleData();
    // The 1 is the same state for which JourneyChapter puts the diamond on its page.
    return stage && stage->m_Group.m_nId == 101 && journey().getJourneyGroupDiamond(101) == 1;
}

// Rows 54, 58 and 31 do not ask for the mode, so they can also be due on the elite map.
constexpr MapGuide kGuides[] = {
    {54, [](int) { return journey().isJourneyHasPass(30) && canFuseGreenEquipment(); }},
    {58,
     [](int) {
         return UtilityHelpFunction::isFunctionOpen(FunctionId::HeroCompound) &&
                heroes().IsCanPurpleHeroCompound();
     }},
    {69, [](int) { return isNormal() && journey().isJourneyHasPass(1) && hasFirstDiamonds(); }},
    {71, [](int) { return isNormal() && journey().isJourneyHasPass(3); }},
    {31,
     [](int chapter) {
         return journey().isJourneyHasPass(5) &&
                journey().isChapterHasReward(chapter, JourneyType::Normal, 1);
     }},
    {75,
     [](int chapter) {
         return isNormal() && chapter == 1 && journey().isJourneyHasPass(6) &&
                journey().isChapterHasReward(1, JourneyType::Normal, 3);
     }},
};

}  // namespace

JourneyWindow::JourneyWindow() : IWindow("JourneyWindow") {
    // The two unlock events switch the touch mask. JourneyChapter sends them around the showing of
    // its stages, and showDiamonds uses the same pair.
    handle({
        {EventId::kShowJourney, Opens},
        {EventId::kJourneyChapterChanged, WhileOpen, [this] { updateShow(); }},
        {EventId::kCloseJourney, WhileOpen, [this] { Destroy(); }},
        {EventId::kJourneyUnlockStarts, WhileOpen, [this] { setMask("Panel_touchmask", true); }},
        {EventId::kJourneyUnlockShown, WhileOpen, [this] { setMask("Panel_touchmask", false); }},
        {EventId::kJourneyDiamondTaken, WhileOpen, [this] { showDiamonds(); }},
    });
}

void JourneyWindow::onLoad() {
    // Other screens give way, but this one stays below those that open over it: it goes with its procedure.
    PushEvent(EventId::kScreenOpened, GetWindowName());
    auto* bar = WindowTopTitle::addTo(
        *this, "", [this] { onBack(); }, WindowTopTitle::Diamonds, WindowTopTitle::Gold,
        WindowTopTitle::Energy);
    bar->setLocalZ(111);
    bar->hideBackground();

    // The touch only sends a request; nothing is opened here.
    bindClick("Panel_JourneyPassCumulative", [] { send(CS21431()); });
    addEffectToNode(find("Panel_JourneyPassCumulative"), kPassReward, true, true, 99);
    bindClick("Button_journey_type_1", [this] { onChangeType(JourneyType::Normal); });
    bindClick("Button_journey_type_2", [this] { onChangeType(JourneyType::Elite); });
    bindClick("Button_pre", [this] { changeChapter(-1); });
    bindClick("Button_next", [this] { changeChapter(1); });
    addEffectToNode(find("Button_pre"), kToPrevious);
    addEffectToNode(find("Button_next"), kToNext);
    updateModes();
    setShownIfThere("TextField_GM", false);

    // Both modes start from their last open chapter. onChangeType later replaces these with the
    // chapter where the player left the mode.
    m_normalChapter = journey().getAvailableMaxChapter(JourneyType::Normal);
    m_eliteChapter = journey().getAvailableMaxChapter(JourneyType::Elite);
    m_worldMap = WorldMap::create(firstChapterToShow(), [this](int chapter) { arriveAt(chapter); });
    find("Panel_map")->addChild(m_worldMap);
}

void JourneyWindow::onClose() {
    // The map's callback captures this window, so the map must not outlive it.
    m_worldMap->destory();
    m_worldMap = nullptr;
    // Comes after the map is destroyed, since the stages on it show skeletons.
    SkeletonCache::m_pMySelf->RemoveRedundantData();
}

// The last one that is open, or the one where the player has just fought.
int JourneyWindow::firstChapterToShow() const {
    const int last = journey().getAvailableMaxChapter(JourneyType::Current);
    const std::string section = localPlayer().GetPlayerId_String();
    const char* const key = SettingKey::kReopenLastStageKey;
    using SettingKey::Kind;
    if (!VariableSystem::m_pMySelf->GetVariable(Kind::Memory, section.c_str(), key)) return last;
    // The mark is good for one opening: it is cleared as soon as it is read, and the next time the
    // window starts at the last chapter again.
    VariableSystem::m_pMySelf->SetVariable(Kind::Memory, section.c_str(), key, false);
    const JourneySingleData* stage = journey().getJourneySingleData();
    // The last open chapter of the current mode is the upper bound: a fight in chapter 7 with 5 as
    // the last one gives 5.
    return stage ? std::min(last, stage->m_Group.m_nChapter) : last;
}

const JourneyGroupData* JourneyWindow::chapter() const {
    // Can be null, so callers test it before use.
    return journey().getGroupDataByChapter(m_curChapter, JourneyType::Current);
}

void JourneyWindow::arriveAt(int chapter) {
    // Set first, because both the tutorial conditions and updateShow read it.
    m_curChapter = chapter;
    beginGuide();
    PushEvent(EventId::kJourneyChapterChanged);
}

void JourneyWindow::beginGuide() {
    // Every row that is due is passed to StartGuide, in the order of the table.
    for (const MapGuide& guide : kGuides)
        if (guide.isDue(m_curChapter)) GuideSystem::m_pMySelf->StartGuide(guide.type);
    // The advert waits for a visit on which no tutorial is running, whether begun here or earlier.
    if (!GuideSystem::m_pMySelf->IsGuiding()) PushEvent(EventId::kShowJourneyAdvert);
}

// What it shows

void JourneyWindow::updateShow() {
    // Without chapter data the old title stays.
    if (const JourneyGroupData* shown = chapter())
        setText("Label_chapter", shown->m_strDescription + " " + shown->m_strName);
    updateStar();
    updateButton();

    const int type = journey().getCurrentJourneyType();
    // Each mode has its own key, so having seen the newest normal stage says nothing about the
    // elite one.
    if (type == JourneyType::Normal || type == JourneyType::Elite)  // the newest stage has been seen now
        VariableSystem::m_pMySelf->SetVariable(
            VariableSystem::ConfigType::Account, localPlayer().GetPlayerId_String().c_str(),
            type == JourneyType::Elite ? "maxEliteIdTip" : "maxNormalIdTip", journey().getMaxJourneyId(type));
    updateRedTip();
}

void JourneyWindow::updateStar() {
    const JourneyGroupData* shown = chapter();
    setShownIfThere("Panel_stars", shown != nullptr);
    if (!shown) return;
    const int stages = int(shown->m_vecStageId.size());
    const int stars = journey().getGroupStarNum(shown->m_nId, JourneyType::Current);
    // Full means three stars for each stage: 15 stars in 10 stages give 15 * 100 / 30 = 50. The
    // lower bound of 1 avoids a division by zero in a chapter without stages.
    setPercent("ProgressBar_starbar", float(stars) * 100 / float(std::max(3 * stages, 1)));
    for (int i = 0; i < kChests; ++i) {
        Form chest = part("Image_star_" + std::to_string(i));
        // A chapter may have fewer rewards than there are chests; the rest are hidden. The index
        // counts from 0, while stateOf and openChest count from 1.
        chest.widget()->setVisible(i < int(shown->m_vecChestReward.size()));
        chest.widget()->setAnchorPoint({0.5f, 0.5f});
        chest.widget()->setPosition(chest.widget()->getParent()->getMiddle() + kChestPlaces[i]);
        // The same threshold that stateOf tests.
        chest.setText("Label_star", stages * (i + 1));
        Widget* number = chest.find("Label_star");
        number->setLocalZ(std::max(number->getLocalZ(), 2));  // in front of the chest, which is an effect
        addEffectToNode(chest.widget(), kChestEffects[i][stateOf(*shown, i + 1)], true, true, 1);
        ::bindClick(chest.widget(), [this, i] { openChest(i + 1); });
    }
}

void JourneyWindow::updateButton() {
    setShown("Button_pre", m_curChapter > 1);
    setEnabled("Button_pre", true);
    const bool isLast = m_curChapter >= journey().getMaxChapter();
    // This is the limit of the following chapter, not of the one shown. If it is 30 and the player
    // has level 28, the button stays visible but disabled, and the tip names level 30.
    const int level = journey().getChapterLimit(m_curChapter + 1, JourneyType::Current);
    const bool isLocked = !isLast && localPlayer().GetPlayerLevel() < level;
    setShown("Button_next", !isLast);
    setEnabled("Button_next", !isLocked);
    // The arrow effect is hidden separately from disabling the button, and may not be there, hence
    // the test.
    if (Node* arrow = getEffectRootNode(find("Button_next"))) arrow->setVisible(!isLocked);
    setShown("Image_level_tip_bg", isLocked);
    setText("Label_level_limit_tip", std::to_string(level) + langText(kFromLevel));
}

void JourneyWindow::updateRedTip() {
    const int type = journey().getCurrentJourneyType();
    part("Button_journey_type_1").setShown("Image_tip", journey().getJourneyTip(JourneyType::Normal));
    part("Button_journey_type_2").setShown("Image_tip", journey().getJourneyTip(JourneyType::Elite));
    part("Button_pre").setShown("Image_tip", journey().isPreChapterHasReward(m_curChapter, type, -1));
    part("Button_next").setShown("Image_tip", journey().isNextChapterHasReward(m_curChapter, type, -1));
}

void JourneyWindow::updateModes() {
    // The button of the current mode is disabled, so a touch always means a switch. onChangeType
    // relies on that.
    setEnabled("Button_journey_type_1", !isNormal());
    setEnabled("Button_journey_type_2", isNormal());
    setShown("Panel_JourneyPassCumulative", isNormal());
    setShown("Image_journey_type_2disable", !isOpen(Place::EliteJourney));
    const PB_ActStrongView& doubled = localPlayer().getPbActStrongView();
    const Size button = find("Button_journey_type_1")->getContentSize();
    // In the order of the two buttons, so that index i belongs to button i + 1.
    const bool isDoubled[] = {doubled.isjourneycommon(), doubled.isjourneyelite()};
    // The first button's size places the mark on both: a button of 100 by 40 gets it at {108, 21}.
    for (int i = 0; i < 2; ++i)
        part("Button_journey_type_" + std::to_string(i + 1))
            .setMark("Image_double", isDoubled[i], "ql_resource/image/marketactivity/icon_shuangbei03.png",
                     {button.width + 8, button.height / 2 + 1});
}

// What the player does

void JourneyWindow::changeChapter(int step) {
    // The number changes before the map arrives, so a quick second touch counts from the new
    // chapter. For the same reason the arrows are updated at once, while title and chests wait for
    // kJourneyChapterChanged.
    m_curChapter += step;
    m_worldMap->moveToThe(m_curChapter);
    updateButton();
}

// Since only the other mode can be chosen, m_curChapter belongs to the mode being left and is
// stored for it. Going from normal chapter 4 to elite sets m_normalChapter to 4 and jumps to
// m_eliteChapter.
void JourneyWindow::onChangeType(int type) {
    if (type == JourneyType::Elite) {
        GuideSystem::m_pMySelf->Next();
        // Leaves before anything is changed, so a refused switch keeps the mode and both stored
        // chapters.
        if (!isOpenOrTell(Place::EliteJourney)) return;
    }
    (type == JourneyType::Elite ? m_normalChapter : m_eliteChapter) = m_curChapter;
    // Has to precede updateModes, which reads the mode back through isNormal().
    journey().setCurrentJourneyType(type);
    updateModes();
    m_worldMap->loadWorldMapEffect(type);
    m_worldMap->jumpToThe(type == JourneyType::Elite ? m_eliteChapter : m_normalChapter);
}

void JourneyWindow::openChest(int which) {
    GuideSystem::m_pMySelf->Next();
    const JourneyGroupData* shown = chapter();
    // On the way to the next chapter its number is the new one while the chests are still the old one's.
    if (!shown || which > int(shown->m_vecChestReward.size())) return;
    // The id is copied for the request, because the player state behind chapter() may have moved
    // on by the time the box calls back.
    const int id = shown->m_nId;
    // With 10 stages the second chest's title begins with 20, the number of stars it costs.
    const std::string title = std::to_string(int(shown->m_vecStageId.size()) * which) + langText(kStars);
    RewardPopBox::DoModal(shown->m_vecChestReward[size_t(which - 1)], title,
                          kPopBoxStates[stateOf(*shown, which)], [id, which] {
                              CS21407 request;
                              request.set_journeygroupid(id);
                              // The cast carries the number over as it is, so the message's chest
                              // types have to count from 1 too.
                              request.set_chesttype(PB_JourneyGroupChestType(which));
                              send(request);
                          });
}

void JourneyWindow::showDiamonds() {
    // Blocks touches while the effect plays and the reward box is up; the box's callback lifts the
    // mask again.
    PushEvent(EventId::kJourneyUnlockStarts);
    const Size screen = Director::get().getVisibleSize();
    CreateEffectBodyEx(kDiamondsTaken, widget(), 1000, {screen.width / 2, screen.height / 2});
    m_worldMap->hideCurrentChapterDiamondEffect();
    after(1, [this] {
        // Looked up only when the delay is over. If there is no chapter then, the box gets an
        // empty list instead of being skipped, because its callback is what lifts the mask.
        const JourneyGroupData* shown = chapter();
        RewardShowBox::DoModal(shown ? shown->m_vecDiamondReward : std::vector<GoodsItem>(), [] {
            GuideSystem::m_pMySelf->Next();
            PushEvent(EventId::kJourneyUnlockShown);
        });
    });
}

void JourneyWindow::onBack() {
    // When the player came through a link and is taken back by it, the lobby and the tutorial step
    // below are skipped.
    if (returnThroughLink({1, 2, 3})) return;
    SetActiveProcedure(Procedure::Lobby);
    GuideSystem::m_pMySelf->Next();
}
