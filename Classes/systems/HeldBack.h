#pragma once

#include <functional>
#include <string>

// What a reply has brought and a window shows before the player has it, as the prizes of a draw. Whoever
// takes the reply in hands it over:
//     holdBack("LotteryResultWindow", [] { lottery().LoadRewardsResultDataFromRecord(); });
// and the window calls applyHeldBack() at the end of its show. If it closes before that, or isn't open at
// all, the same happens by itself: nothing is lost with a window.
void holdBack(const std::string& window, std::function<void()> apply);

// All that was held back for this window, in its order.
void applyHeldBack(const std::string& window);

// For the application: in every frame, and when the player's session ends.
void tickHeldBack(const std::function<bool(const std::string& window)>& isOpen);
void forgetHeldBack();
