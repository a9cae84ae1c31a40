#include "state/JourneySceneDataManager.h"

struct JourneySceneDataManager::Messages {
    PB_Map_DataPacket map;
    PB_JourneyInfo battle;
    PB_SingleRewardProgress passReward;
    PB_CumulativeRewardProgress passRewardCumulative;
};

JourneySceneDataManager::JourneySceneDataManager() : m_messages(std::make_unique<Messages>()) {}
JourneySceneDataManager::~JourneySceneDataManager() = default;

int JourneySceneDataManager::getMaxJourneyId(int type) const {
    switch (typeOf(type)) {
        case JourneyType::Normal:
            return m_nNextNormalId;
        case JourneyType::Elite:
            return m_nNextEliteId;
        default:
            return 0;
    }
}

void JourneySceneDataManager::LoadPlayer(const PB_Player& player) {}
