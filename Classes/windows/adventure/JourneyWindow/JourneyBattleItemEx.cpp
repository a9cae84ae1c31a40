/*
 * Builds a stage's button and lays its dots, stars, flag, figures and badge on the page around it,
 * at offsets from the button's position. init draws the locked look with grey dots. For what is
 * already reached the page then calls setBottom and the add methods; for a stage just reached it
 * queues the play methods, whose actions make the same changes step by step. Those actions capture
 * the item, so they must be stopped before it is removed. The hero and his effects hang under
 * m_heroRoot, which is emptied when he leaves.
 */
#include "windows/adventure/JourneyWindow/JourneyBattleItemEx.h"

#include "engine/Actions.h"
#include "engine/Text.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "tables/HeroTables.h"
#include "tables/JourneyTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "ui/WidgetItemIcon.h"

using namespace engine;

namespace {

constexpr int kBossStage = 2;
constexpr float kDotSeconds = 0.3f;

// Layers on the page, from the dots at the bottom to the signs on top.
enum Order { kWay = 0, kStars = 100, kFlag = 200, kFigures = 300, kReward = 400, kSigns = 500 };
enum Effects {
    kHeroArrives = 1002,
    kGroundArrives = 1003,
    kHeroLeaves = 1004,
    kGroundLeaves = 1005,
    kUnderHero = 1037,
    kUnlocked = 1056,
    kNextOne = 1057,
    kNewDot = 1068
};

const AvatarData* avatarOf(int id) {
    return TDataManager<AvatarData>::m_pMySelf->GetDataByID(id);
}

// A figure that goes on with one animation.
Skeleton* createFigure(int avatarId, AvatarData::Animation animation) {
    const AvatarData* avatar = avatarOf(avatarId);
    // The two-argument function here hides the global one of the same name, so the :: is needed to
    // reach it.
    Skeleton* figure = ::createFigure(avatar);
    if (!figure) return nullptr;
    keepPlaying(figure, avatar->m_arrAnimation[animation]);
    return figure;
}

}  // namespace

bool JourneyBattleItemEx::init(Widget* page, const JourneySingleData* stage) {
    if (!Button::init()) return false;
    // These come before everything below, because addImage reads the page and the stage.
    m_page = page;
    m_stage = stage;
    m_dotImage = stage->m_Group.m_nType == JourneyType::Normal
                     ? "ql_resource/image/journey/putong_dian.png"
                     : "ql_resource/image/journey/jingying_dian.png";
    setTag(stage->m_nId);
    setName("stage/" + std::to_string(stage->m_nId));
    setPosition(stage->m_ButtonPosition);
    setBottom(false);
    // The grey dots mark both parts of the way; once a part is open, dots of the type's own colour
    // are put at the same points.
    for (const auto* points : {&stage->m_vecPathFrom, &stage->m_vecPathTo})
        addLine(*points, "ql_resource/image/journey/huise_dian.png");
    addStar();
    // A node of their own for the hero and his effects: playHeroDownAction can clear it in one
    // call without touching the boss, which lies directly on the page.
    m_heroRoot = Widget::create();
    m_heroRoot->setPosition(stage->m_ButtonPosition);
    m_page->addChild(m_heroRoot, kFigures);
    addMonster();
    addFlag();
    addFlyReward();
    return true;
}

ImageView* JourneyBattleItemEx::addImage(const std::string& picture, Vec2 offset, int order) {
    ImageView* image = ImageView::create(picture);
    // A missing picture still gives an empty image, so addStar, addFlag and playLine can use the
    // result without a null test.
    if (!image) image = ImageView::create();
    // The offset counts from the button: {20, -64} on a button at {300, 200} lands at {320, 136}.
    image->setPosition(m_stage->m_ButtonPosition + offset);
    m_page->addChild(image, order);
    return image;
}

void JourneyBattleItemEx::setBottom(bool isUnlocked) {
    if (isUnlocked)
        loadTextures(m_stage->m_strButton, m_stage->m_strButtonPressed, "");
    else
        loadTextures(m_stage->m_strButtonLocked, m_stage->m_strButtonLocked, "");
}

// The way

void JourneyBattleItemEx::addLine(const std::vector<Vec2>& points, const std::string& picture) {
    for (Vec2 point : points)
        addImage(picture, point, kWay);
}

void JourneyBattleItemEx::addUpPassLine() {
    addLine(m_stage->m_vecPathFrom, m_dotImage);
}

void JourneyBattleItemEx::addDownPassLine() {
    addLine(m_stage->m_vecPathTo, m_dotImage);
}

Action* JourneyBattleItemEx::playLine(const std::vector<Vec2>& points) {
    // Each dot is created only when its step runs, and is followed by a pause: four points take 4
    // * 0.3 = 1.2 seconds. The point is captured by value, since the loop is long over by then.
    std::vector<Action*> steps;
    for (Vec2 point : points) {
        steps.push_back(call([this, point] {
            CreateEffectBodyEx(kNewDot, addImage(m_dotImage, point, kWay), 0, {}, false, true);
        }));
        steps.push_back(delay(kDotSeconds));
    }
    return sequence(steps);
}

Action* JourneyBattleItemEx::playDownPassAction() {
    return playLine(m_stage->m_vecPathTo);
}

Action* JourneyBattleItemEx::playUpPassAction() {
    return playLine(m_stage->m_vecPathFrom);
}

Action* JourneyBattleItemEx::playUnlockAction() {
    return sequence({call([this] {
                         // The button changes in the same step that starts the effect; the delay
                         // only holds back what follows in the sequence.
                         CreateEffectBodyEx(kUnlocked, this, kSigns, getMiddle() + Vec2(0, -25));
                         setBottom(true);
                     }),
                     delay(0.35f)});
}

// Who stands here

void JourneyBattleItemEx::addHero() {
    // Comes before the early return, so the place is marked even when there is no lead or no
    // figure for him. Order 10 keeps it behind the hero at 20.
    CreateEffectBodyEx(kUnderHero, m_heroRoot, 10, {0, -5});
    const HeroData* lead = heroes().GetMainHero();
    const HeroItemData* model = lead ? lead->getHeroModel() : nullptr;
    Skeleton* hero = model ? createFigure(model->m_nAvatarId, AvatarData::Move) : nullptr;
    if (!hero) return;
    hero->setScale(0.6f);
    hero->setPosition(0, -25);
    m_heroRoot->addChild(hero, 20);
}

Action* JourneyBattleItemEx::playHeroDownAction() {
    return sequence({call([this] {
                         // Must come first: it removes the hero with the effect under him, and
                         // after the next two lines it would take the new effects as well.
                         m_heroRoot->removeAllChildren();
                         CreateEffectBodyEx(kHeroLeaves, m_heroRoot, 30);
                         CreateEffectBodyEx(kGroundLeaves, m_heroRoot, 10);
                     }),
                     delay(0.5f)});
}

Action* JourneyBattleItemEx::playHeroUpAction() {
    return sequence({call([this] {
                         // The hero is put between the two effects: the ground at 10 lies behind
                         // him, the arrival at 30 in front.
                         addHero();
                         CreateEffectBodyEx(kHeroArrives, m_heroRoot, 30);
                         CreateEffectBodyEx(kGroundArrives, m_heroRoot, 10);
                     }),
                     delay(0.2f)});
}

void JourneyBattleItemEx::addMonster() {
    if (m_stage->m_nKind != kBossStage) return;
    const MonsterItemData* boss = MonsterDataManager::m_pMySelf->GetDataById(m_stage->m_nBossId);
    Skeleton* figure = boss ? createFigure(boss->m_nAvatarId, AvatarData::Stand) : nullptr;
    if (!figure) return;
    // The negative x mirrors the figure, while its size stays m_fBossScale both ways.
    figure->setScale(-m_stage->m_fBossScale, m_stage->m_fBossScale);  // looks at who comes
    figure->setPosition(m_stage->m_ButtonPosition + m_stage->m_BossOffset + Vec2(0, -50));
    m_page->addChild(figure, kFigures);
}

// Signs around the button

void JourneyBattleItemEx::addStar() {
    const auto* state = journey().getJourneySingState(m_stage->m_nId);
    const int stars = state ? state->m_nStarLevel : 0;
    // A stage without a state or a star shows no slots at all. With two stars there are three grey
    // slots, and the first two are filled.
    if (stars < 1) return;
    const Vec2 places[] = {{-20, -64}, {0, -66}, {20, -64}};
    for (int i = 0; i < 3; ++i) {
        ImageView* slot = addImage("ql_resource/image/journey/xing_hui.png", places[i], kStars);
        if (i >= stars) continue;
        if (ImageView* star = ImageView::create("ql_resource/image/journey/xing_xiao.png")) {
            star->setPosition(slot->getMiddle());
            slot->addChild(star);
        }
    }
}

void JourneyBattleItemEx::addFlag() {
    ImageView* flag = addImage("ql_resource/image/journey/diban_guanqia_5.png", {0, -44}, kFlag);
    // Position 5 of chapter 3 reads "3-5".
    Text* number = Text::create(
        std::to_string(m_stage->m_Group.m_nChapter) + "-" + std::to_string(m_stage->m_Group.m_nPosition), "",
        18);
    number->setPosition(flag->getMiddle());
    flag->addChild(number);
}

void JourneyBattleItemEx::addFlyReward() {
    const int next = journey().getMaxJourneyId(m_stage->m_Group.m_nType);
    if (m_stage->m_nBadge == 0 || m_stage->m_nId == next) return;  // the hero stands there
    const char* const backdrops[] = {"", "ql_resource/image/journey/diban_guanqia_3.png",
                                     "ql_resource/image/journey/diban_guanqia_4.png"};
    const int backdrop = m_stage->m_nBadgeBackground;
    ImageView* badge = ImageView::create();
    // Only 1 and 2 name a backdrop. Any other value leaves the badge without one, but it still
    // carries its icon and border.
    if (backdrop > 0 && backdrop < int(std::size(backdrops))) badge->loadTexture(backdrops[backdrop]);
    badge->setScale(0.6f);
    badge->setPosition(m_stage->m_ButtonPosition + Vec2(0, 18));
    m_page->addChild(badge, kReward);

    // The icon goes in before its border. A picture that cannot be created is skipped without
    // losing the other.
    for (auto [picture, scale] :
         {std::pair(m_stage->m_strBadgeIcon, m_stage->m_fBadgeScale),
          std::pair(qualityBorder(m_stage->m_nBadgeQuality, WidgetItemIcon::Medium), 1.f)}) {
        ImageView* layer = ImageView::create(picture);
        if (!layer) continue;
        layer->setScale(scale);
        layer->setPosition(badge->getMiddle());
        badge->addChild(layer);
    }
    // Six up and six down bring the badge back to where it began, so the endless loop of 1.6
    // seconds does not drift.
    badge->runAction(repeatForever(sequence({moveBy(0.8f, {0, 6}), moveBy(0.8f, {0, -6})})));
}

void JourneyBattleItemEx::addJianTouEffect() {
    CreateEffectBodyEx(kNextOne, m_page, kSigns, m_stage->m_ButtonPosition + Vec2(0, 70));
}
