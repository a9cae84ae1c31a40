#pragma once

namespace UtilityHelpFunction {

// How much the device can draw, by its model: 1 little, 3 much; 0 an Android phone, which draws everything
// but has a lobby of its own.
int getOptimizeGrade();

}  // namespace UtilityHelpFunction
