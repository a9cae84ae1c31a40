#pragma once

// Dinners, free bottles, today's gift: whatever a day or an hour brings is there when the clock strikes, also
// for who has its window open. To be called in every frame.
void renewAtFullHour();
