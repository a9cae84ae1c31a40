#pragma once

#include "ui/Form.h"

// What a fight has brought, and what a boss who was beaten pays.

void showFightScore(const Form& panel);
// `page` is a TeamBossPage: it says for what the boss pays.
void showBossResult(const Form& panel, int page, int monsterTemplateId);
// The same before the fight.
void showBossRewards(const Form& panel, int monsterTemplateId);
