#pragma once

#include "tables/TDataManager.h"

// A place on a stage's map where something happens when the party comes by.
struct JourneyEventPoint {
    float m_fX = 0;
    float m_fY = 0;
    int m_nEventId = 0;  // a JourneyPointEvent
};

// A stage of the journey: a battle of the story.
struct JourneySingleData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    std::string m_strIcon;
    std::string m_strDescription;
    int m_nMapGroupId = -1;  // a MapMonsterGroupData, which names the map
    bool m_bCameraIntro = false;
    bool m_bFlag = false;
    std::vector<engine::Vec2> m_vecHeroPosition;

    int m_nKind = 0;  // 2: a boss stage; then the chapter's page shows him
    int m_nBossId = -1;
    float m_fBossScale = 0;
    engine::Vec2 m_BossOffset;

    int m_nDailyTimes = 0;   // 0: no limit
    float m_fTimeLimit = 0;  // seconds until the battle is lost
    float m_fStarTime = 0;   // won within these seconds: the third star
    int m_nEnergy = 0;
    int m_nFighting = 0;                         // recommended power
    std::vector<std::vector<int>> m_vecMonster;  // to be shown beforehand; the first number of each is its id

    // Won when: 1 no enemy is left, 2 the fighter of this id is beaten, 3 a hero has come as far as this, 4
    // so many enemies are killed. It gives the first star.
    int m_nWinCondition = 1;
    int m_nWinParameter = 0;
    bool m_bWinTip = false;  // the battle shows how far it is
    std::string m_strWinText;
    std::string m_strWinBattleText;
    // Also lost when: 1 the own fighter of this id is dead or missing, 2 so many have run away, 3 so many
    // enemies live.
    int m_nDefeatCondition = 0;
    int m_nDefeatParameter = 0;

    std::vector<GoodsItem> m_vecFirstReward;  // the first time
    std::vector<GoodsItem> m_vecReward;       // every time
    int m_nValue = 0;
    std::vector<GoodsItem> m_vecDrop;  // with luck

    // The stage on its chapter's page. The paths are offsets from the button.
    engine::Vec2 m_ButtonPosition;
    std::string m_strButton;
    std::string m_strButtonPressed;
    std::string m_strButtonLocked;
    std::vector<engine::Vec2> m_vecPathFrom;  // dots on the way from the stage before
    std::vector<engine::Vec2> m_vecPathTo;    // and to the next one

    // Stories, each with when it is told: 1 at the start, 2 when a boss of kind 2 appears, 3 after the
    // victory, 4 when one of kind 1 appears.
    std::vector<int> m_vecStoryKind;
    std::vector<int> m_vecStoryId;
    std::vector<JourneyEventPoint> m_vecPointEvent;
    std::vector<JourneyEventPoint> m_vecDelayedPointEvent;
    int64_t m_llLittleMapTarget =
        -1;            // the object whose distance the little map shows; below 0: no little map
    int m_nLevel = 0;  // the player needs it

    // A reward that floats over the stage's button.
    int m_nBadge = 0;  // 0: none
    std::string m_strBadgeIcon;
    float m_fBadgeScale = 0;
    int m_nBadgeBackground = 0;  // 0 to 2
    int m_nBadgeQuality = 0;

    // Not in the file: the tables of the journey's groups fill it in for the stages that they list.
    struct Group {
        int m_nId = -1;
        int m_nType = -1;  // 1 normal, 2 elite, 3 trial
        int m_nChapter = 0;
        int m_nPosition = 0;  // among the group's stages, from 1
        int m_nStageCount = 0;
        int m_nLevel = 0;
    } m_Group;
};

// What the n-th reset of a stage costs on a day.
struct JourneyTimesData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nPrice = 0;  // in diamonds
};

// What happens at a place of a stage's map.
struct JourneyPointEvent : IData {
    static const Table& table();

    struct PointMonster {
        int m_nMonsterId = 0;
        int m_nCamp = 0;
        int m_nFace = 0;                 // 1 left, 2 right
        std::vector<int> m_vecPosition;  // x, y
    };

    int m_nId = -1;
    int m_nMarkerEffectId = -1;  // lies at the place beforehand
    int m_nSceneEffectId = -1;   // plays over the scene
    int m_nStoryId = -1;         // told when the last monster has appeared
    float m_fStoryDelay = 0;
    std::vector<PointMonster> m_vecMonster;
    int m_nSoundId = -1;
};

// Row 1 lists the stages after which the journey reminds of better equipment.
struct journeyEquipTipsData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<int> m_vecJourneyId;
};

// An advert shown when a stage (the id) was passed for the first time.
struct Ad_JourneyPassData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nKind = 0;           // 1 the first-recharge gift, 2 a picture
    int m_nFirstRecharge = 0;  // 1: opens the first-recharge window while its gift is open
    std::string m_strPicture;
    std::string m_strButton;
    std::string m_strButtonPressed;
    int m_nLoginGift = 0;  // 1: the button asks for the login gifts as well
};

// Once only, for passing a stage (the id).
struct JourneySpecialReward : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<GoodsItem> m_vecReward;
    std::string m_strPicture;
};

// What passed stages add up to.
struct JourneySpecialCumulativeReward : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nStep = 0;  // what one pass adds
    std::vector<GoodsItem> m_vecReward;
    std::string m_strPicture;
    std::string m_strNamePicture;
    std::string m_strName;
};
