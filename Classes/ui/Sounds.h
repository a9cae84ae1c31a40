#pragma once

// What every button says when it is touched.
void playClickSound();
