/*
 * Lets a new player choose between two leads, plays the chosen one's moves and sends role and name
 * to the server. The choice writes m_role, and the preview reads it again through hero() and
 * avatar() whenever it needs the tables. A choice first slides the two leads under a mask, and the
 * preview is rebuilt when the slide's time is over. From then on ticks, taps and the figure's
 * complete listener share m_isBusy, which tells whether a move is running or the figure idles.
 */
#include "windows/start/CreatePlayerWindow.h"

#include "engine/Actions.h"
#include "messages/Session.pb.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/SkeletonCache.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/events/StartEvents.h"
#include "tables/MediaTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Sounds.h"
#include "windows/lobby/LineBox.h"

namespace {

// These numbers are both the type looked up in the role table and the value that create() casts to
// PB_RoleTye, so they have to agree with both.
enum Role { kBoy = 1, kGirl = 2 };

constexpr float kSwitchTime = 0.33f;  // seconds
constexpr float kShortestSwipe = 40;
constexpr uint8_t kFarOpacity = 120;
constexpr int kOnlyNear = 888;  // the tag of what a lead shows only in front
constexpr int kIdleSeconds = 5;
// showNextMove() uses 0 to 3 as indexes into its skill array, so another skill there shifts this
// count and the two numbers below.
constexpr int kMoves = 6;  // four skills, then these two
constexpr int kMoveWin = 4;
constexpr int kMoveFail = 5;

const RoleData* roleData(int role) {
    return RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(role, 0);
}

const HeroItemData* heroOf(int role) {
    const RoleData* data = roleData(role);
    return data ? heroes().GetDataById(data->m_nHeroId) : nullptr;
}

// Goes from role to hero to avatar. A gap in the role or hero table comes out as null here, and
// callers test for it.
const AvatarData* avatarOf(int role) {
    const HeroItemData* lead = heroOf(role);
    return lead ? TDataManager<AvatarData>::m_pMySelf->GetDataByID(lead->m_nAvatarId) : nullptr;
}

// Null when the model has no skeleton data. The animation loops on track 0, and z orders the
// figure among the effects of the same parent.
engine::Skeleton* addFigure(engine::Node* parent, int modelId, const std::string& animation, int z) {
    engine::SkeletonData* data = SkeletonCache::m_pMySelf->GetSkeletonDataByID(modelId);
    if (!data) return nullptr;
    engine::Skeleton* figure = engine::Skeleton::create(data);
    figure->setAnimation(0, animation, true);
    parent->addChild(figure, z);
    return figure;
}

// What the figure does here, or just stands.
const char* animationFor(int modelId, const char* wanted) {
    // A negative duration counts as a missing animation. Without skeleton data the answer is
    // "stand" too, and addFigure() then adds nothing for that model.
    engine::SkeletonData* data = SkeletonCache::m_pMySelf->GetSkeletonDataByID(modelId);
    return data && data->getDuration(wanted) >= 0 ? wanted : "stand";
}

}  // namespace

CreatePlayerWindow::CreatePlayerWindow() : IWindow("CreatePlayerWindow") {
    handle({
        {EventId::kShowCreatePlayer, Opens,
         [this] {
             buildPreview();
             addLeads();
         }},
        {EventId::kRandomNameArrived, WhileOpen,
         [this] { setFittingText("createplayer/name", localPlayer().GetPlayerName()); }},
        {EventId::kCloseCreatePlayer, WhileOpen, [this] { Destroy(); }},
    });
}

// Up to four ids: each role has a skeleton of its own for the choice and its avatar's for the
// preview. The set drops those that are shared.
std::set<int> CreatePlayerWindow::models() {
    std::set<int> models;
    for (int role : {kBoy, kGirl}) {
        if (const RoleData* data = roleData(role)) models.insert(data->m_nSkeletonId);
        if (const AvatarData* looks = avatarOf(role)) models.insert(looks->m_nSkeletonId);
    }
    return models;
}

// Sets by hand the state that select(kBoy) would leave, without its slide: the boy's button is
// dark and takes no touch. A first name is requested at once, with the same message as the random
// button sends.
void CreatePlayerWindow::onLoad() {
    m_role = kBoy;
    setMask("createplayer/mask", false);
    bindClick("createplayer/menu/boy", [this] { select(kBoy); });
    bindClick("createplayer/menu/girl", [this] { select(kGirl); });
    bindClick("createplayer/random", [] { send(CS21007()); });
    bindClick("createplayer/ok", [this] { create(); });
    bindClick("createplayer/ani/touch", [this] { showNextMove(); });
    engine::Widget* area = find("createplayer/touch");
    area->setTouchEnabled(true);
    area->setTouchHandler([this](engine::Widget* touched, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Began) playClickSound();
        // Only the distance between start and end counts: from x 300 to x 250 gives -50, which
        // swipe() takes as a step to the girl.
        if (phase == engine::TouchPhase::Ended)
            swipe(touched->getTouchEndPosition().x - touched->getTouchBeganPosition().x);
    });
    find("createplayer/menu/boy")->setTouchEnabled(false);
    find("createplayer/menu/boy")->setBright(false);

    find("createplayer/bg")->addChild(CreateEffectEx(1024, 0, {}));
    addNameBox();
    send(CS21007());
    SoundSystem::m_pMySelf->PlayStoryEffect(8001);
}

// The name

void CreatePlayerWindow::addNameBox() {
    const engine::Size kSize(270, 42);
    constexpr int kLongestName = 24;
    engine::EditBox* box = createLineBox(kSize, kLongestName);
    box->setAnchorPoint({});
    // With the anchor at the corner, half the size is taken off to centre the box on its node,
    // here at (-135, -21).
    box->setPosition(-kSize.width / 2, -kSize.height / 2);
    box->setDelegate(this);
    find("createplayer/name/node")->addChild(box);
}

void CreatePlayerWindow::editBoxEditingDidBegin(engine::EditBox*) {
    // The name is shown by a label apart from the edit box. It is emptied while the player types,
    // and its old text is kept for the case that he enters nothing.
    m_nameBefore = find<engine::Text>("createplayer/name")->getString();
    setText("createplayer/name", "");
}

void CreatePlayerWindow::editBoxEditingDidEnd(engine::EditBox* box) {
    const std::string typed = box->getText();
    // Empty input leaves the stored name alone and brings the old label back. The box is cleared
    // either way, since the label shows the result.
    if (!typed.empty()) localPlayer().SetPlayerName(typed);
    setFittingText("createplayer/name", typed.empty() ? m_nameBefore : typed);
    box->setText("");
}

void CreatePlayerWindow::create() {
    Platform::get().logEventRecord(EventRecord::kRoleConfirmed);
    CS21009 request;
    request.set_roletype(PB_RoleTye(m_role));
    // Typed and random names both end up in localPlayer(), so the request reads the name there and
    // not from the label. The window stays open until kCloseCreatePlayer arrives.
    request.set_newname(localPlayer().GetPlayerName());
    send(request);
}

// The choice

void CreatePlayerWindow::addLeads() {
    engine::Widget* boy = find("createplayer/boy");
    engine::Widget* girl = find("createplayer/girl");
    boy->removeAllChildren();
    girl->removeAllChildren();
    if (const RoleData* role = roleData(kBoy)) {
        // Two halves with an effect between them, where the figure has such.
        const std::string upper = animationFor(role->m_nSkeletonId, "nanzhujue-xzs");
        const std::string lower = animationFor(role->m_nSkeletonId, "nanzhujue-xzx");
        // When the figure lacks both halves, both names fall back to "stand". They are then equal,
        // and a single figure is added instead of two on top of each other.
        if (lower != upper) addFigure(boy, role->m_nSkeletonId, lower, 1);
        boy->addChild(CreateEffectEx(1031, 2, {}));
        addFigure(boy, role->m_nSkeletonId, upper, 3);
        boy->addChild(CreateEffectEx(1030, 4, {}));
    }
    if (const RoleData* role = roleData(kGirl)) {
        engine::Skeleton* figure =
            addFigure(girl, role->m_nSkeletonId, animationFor(role->m_nSkeletonId, "nvzhujiao-xz"), 1);
        // The boy is chosen at the start, so the girl begins faded and her glow hidden. moveLead()
        // finds the glow by its tag when she comes forward.
        if (figure) figure->setOpacity(kFarOpacity);
        if (engine::Node* glow = CreateEffectEx(1036, 2, {})) {
            glow->setTag(kOnlyNear);
            glow->setVisible(false);
            girl->addChild(glow);
        }
    }
}

void CreatePlayerWindow::select(int role) {
    const bool isBoy = role == kBoy;
    m_role = role;
    SoundSystem::m_pMySelf->PlayStoryEffect(isBoy ? 8001 : 8002);
    for (auto [button, isChosen] :
         {std::pair("createplayer/menu/boy", isBoy), std::pair("createplayer/menu/girl", !isBoy)}) {
        find(button)->setTouchEnabled(!isChosen);
        find(button)->setBright(!isChosen);
    }
    find("createplayer/effect")->removeAllChildren();
    CreateEffectBodyEx(isBoy ? 1023 : 1022, find("createplayer/effect"));

    // The two sides aren't mirrored: the girl waits small and faded behind the boy, while the boy
    // leaves to the left and fades out entirely when she is chosen.
    if (isBoy) {
        moveLead("createplayer/boy", {408, 140}, 1, 255);
        moveLead("createplayer/girl", {716, 336}, 0.4f, kFarOpacity);
    } else {
        moveLead("createplayer/boy", {-400, 100}, 1.2f, 0);
        moveLead("createplayer/girl", {282, 200}, 1, 255);
    }
    setMask("createplayer/mask", true);
    // The delay equals the time of the slide, so the mask is lifted and the new preview built just
    // as the leads arrive.
    after(kSwitchTime, [this] {
        setMask("createplayer/mask", false);
        buildPreview();
    });
}

void CreatePlayerWindow::moveLead(const char* name, engine::Vec2 position, float scale, uint8_t opacity) {
    engine::Widget* lead = find(name);
    // A slide that is still running would pull the lead towards its old place, so it is stopped
    // first.
    lead->stopAllActions();
    lead->runAction(
        engine::spawn({engine::moveTo(kSwitchTime, position), engine::scaleTo(kSwitchTime, scale)}));
    for (const engine::Ref<engine::Node>& part : lead->getChildren()) {
        // Full opacity stands for being in front. Tagged parts are switched at once by it, and the
        // others fade one by one, as the opacity is set on the parts and not on the lead.
        if (part->getTag() == kOnlyNear)
            part->setVisible(opacity == 255);
        else
            part->runAction(engine::fadeTo(kSwitchTime, opacity));
    }
}

void CreatePlayerWindow::swipe(float way) {
    // Exactly 40 is still too short, and a swipe towards the lead already chosen does nothing.
    if (way > kShortestSwipe && m_role == kGirl) select(kBoy);
    if (way < -kShortestSwipe && m_role == kBoy) select(kGirl);
}

// The preview

const HeroItemData* CreatePlayerWindow::hero() const {
    return heroOf(m_role);
}

const AvatarData* CreatePlayerWindow::avatar() const {
    return avatarOf(m_role);
}

void CreatePlayerWindow::buildPreview() {
    find("createplayer/ani")->removeAllChildren();
    for (const char* layer : {"createplayer/ani/effect/back", "createplayer/ani/effect/front"})
        find(layer)->removeAllChildren();
    CreateEffectBodyEx(1002, find("createplayer/ani/effect/front"));
    CreateEffectBodyEx(1003, find("createplayer/ani/effect/back"));
    // The state of the former figure is dropped before the tables are asked, so the early return
    // below leaves neither a busy flag nor a half-counted pause.
    m_isBusy = false;
    m_idleFrames = m_move = 0;

    const AvatarData* looks = avatar();
    engine::SkeletonData* data =
        looks ? SkeletonCache::m_pMySelf->GetSkeletonDataByID(looks->m_nSkeletonId) : nullptr;
    if (!data) return;
    m_preview = engine::Skeleton::create(data);
    m_preview->setSkin(looks->m_strSkin);
    m_preview->setCompleteListener([this](int, const std::string&) {
        // Animations loop, so this comes at the end of each round. Only a round that began as a
        // show finds the flag set and returns to idling; idle rounds find it false and simply go
        // on.
        if (std::exchange(m_isBusy, false)) play(AvatarData::Idle);
    });
    play(AvatarData::Idle);
    find("createplayer/ani")->addChild(m_preview);
}

// Tells whether the animation could be started. Callers store that in m_isBusy, so a move that
// doesn't start isn't waited for.
bool CreatePlayerWindow::play(int avatarAnimation) {
    const AvatarData* looks = avatar();
    return looks && m_preview &&
           m_preview->setAnimation(0, looks->m_arrAnimation[size_t(avatarAnimation)], true);
}

void CreatePlayerWindow::onTick() {
    // Only free ticks are counted. If GetFPS() gives 30, the 150th in a row starts the show; if
    // that can't be played, the count begins anew and the next attempt comes five seconds later.
    if (m_isBusy || ++m_idleFrames < kIdleSeconds * TimeSystem::GetFPS()) {
        if (m_isBusy) m_idleFrames = 0;
        return;
    }
    m_idleFrames = 0;
    m_isBusy = play(AvatarData::IdleShow);
}

void CreatePlayerWindow::showNextMove() {
    const HeroItemData* lead = hero();
    if (!lead || !m_preview) return;
    for (const char* layer : {"createplayer/ani/effect/back", "createplayer/ani/effect/front"})
        find(layer)->removeAllChildren();
    const int skills[] = {lead->m_nRoleSkillId, lead->m_arrSkillId[1], lead->m_arrSkillId[2],
                          lead->m_arrSkillId[3]};
    // A tap interrupts the running move. The flag must be cleared first, or the loop below
    // wouldn't run at all.
    m_isBusy = false;
    for (int tries = 0; tries < kMoves && !m_isBusy; ++tries) {
        // m_move advances even when the move can't be shown. If it is 1 and that skill fails, the
        // tap plays 2 and leaves 3 for the next; after 5 comes 0. The limit on tries ends the
        // search when nothing can be played.
        const int move = std::exchange(m_move, (m_move + 1) % kMoves);
        if (move == kMoveWin)
            m_isBusy = play(AvatarData::Win);
        else if (move == kMoveFail)
            m_isBusy = play(AvatarData::Fail);
        else
            m_isBusy = showSkill(skills[move]);
    }
}

bool CreatePlayerWindow::showSkill(int skillId) {
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    // play() stands last, so the figure changes its animation only for a skill that passes the
    // other tests, and effects are added only once it moves.
    if (!skill || skill->m_bDirectEffect || !play(animationOf(*skill))) return false;
    constexpr int kStaysOnGround = 2;
    // Only the first mode is looked at, and it decides about the first caster effect. A skill
    // without modes counts as standing behind.
    const bool standsBehind =
        skill->m_vecCasterEffectMode.empty() || skill->m_vecCasterEffectMode[0] != kStaysOnGround;
    if (!skill->m_vecCasterEffect.empty() && skill->m_vecCasterEffect[0] != -1 && standsBehind)
        CreateEffectBodyEx(skill->m_vecCasterEffect[0], find("createplayer/ani/effect/back"));
    if (skill->m_nExtraEffectId != -1)
        CreateEffectBodyEx(skill->m_nExtraEffectId, find("createplayer/ani/effect/front"));
    return true;
}
