#pragma once

// Dinners, free bottles, today's gift: whatever a day or an hour brings is there soon after the phone's clock
// has struck, also for who has its window open. To be called in every frame.
void renewAtFullHour();
