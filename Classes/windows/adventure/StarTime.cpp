/*
 * Turns a stage's time limit into text, in minutes and remaining seconds.
 */
#include "windows/adventure/StarTime.h"

#include "state/Texts.h"
#include "tables/JourneyTables.h"

std::string starTimeText(const JourneySingleData& stage) {
    enum TextId { kMinutes = 147, kSeconds = 148, kAtMost = 149 };
    // Fractions are cut off, so 90.9 becomes 1 minute and 30 seconds.
    const int seconds = int(stage.m_fStarTime);
    return std::to_string(seconds / 60) + langText(kMinutes) + std::to_string(seconds % 60) +
           langText(kSeconds) + langText(kAtMost);
}
