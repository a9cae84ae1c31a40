#pragma once

#include <cstdint>
#include <ctime>

#include "base/TextFormat.h"
#include "tables/SysLangTable.h"

// A text of the language table with values in its placeholders.
template <class... Values>
std::string langText(int id, const Values&... values) {
    const SysLangDataManager* texts = SysLangDataManager::m_pMySelf;
    return formatText(texts ? texts->GetSysLangById(id) : "", values...);
}

// Times as the game writes them.
std::string clockText(int64_t seconds);  // "01:02:03"; whole days are left out, their number stands apart
std::string shortClockText(int64_t seconds);     // "01:02"
std::string timeOfDayText(const std::tm& time);  // "09:05"

namespace UtilityHelpFunction {

// An elapsed time in its largest whole unit: "3 days ago".
std::string formatTime_0(int64_t seconds);

}  // namespace UtilityHelpFunction
