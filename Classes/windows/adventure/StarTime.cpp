#include "windows/adventure/StarTime.h"

#include <algorithm>

#include "engine/Button.h"
#include "state/JourneySceneDataManager.h"
#include "state/Texts.h"
#include "tables/JourneyTables.h"

std::string starTimeText(const JourneySingleData& stage) {
    enum TextId { kMinutes = 147, kSeconds = 148, kAtMost = 149 };
    const int seconds = int(stage.m_fStarTime);
    return std::to_string(seconds / 60) + langText(kMinutes) + std::to_string(seconds % 60) +
           langText(kSeconds) + langText(kAtMost);
}

int showStageStars(const Form& window, const JourneySingleData& stage) {
    constexpr int kStars = 3;
    const engine::Color3B earnedColour(255, 217, 6), missingColour(198, 198, 198);
    window.setText("Label_starinfo_star_condition_0", stage.m_strWinText);
    window.setText("Label_starinfo_star_condition_2", starTimeText(stage));
    const auto* state = JourneySceneDataManager::m_pMySelf->getJourneySingState(stage.m_nId);
    const std::vector<int> earned = state ? state->m_vecCondition : std::vector<int>();
    for (int i = 0; i < kStars; ++i) {
        const std::string number = std::to_string(i);
        const bool isEarned = std::count(earned.begin(), earned.end(), i + 1) > 0;
        window.find<engine::CheckBox>("CheckBox_big_star_" + number)->setSelected(i < int(earned.size()));
        window.find<engine::CheckBox>("CheckBox_starinfo_star_" + number)->setSelected(isEarned);
        window.setTextColor("Label_starinfo_star_condition_" + number,
                            isEarned ? earnedColour : missingColour);
    }
    return int(earned.size());
}
