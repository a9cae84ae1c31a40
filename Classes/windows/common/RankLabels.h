#pragma once

#include "ui/TemplateList.h"

// A place in a ranking, in the first column of a row: medals "Image_89rank_0" to "_2" for the first three,
// the number in "Label_95_2" for all others. Nothing below 1.
void showRank(const Form& row, int rank);

// Scrolls to one of the rows, for instance the player's own.
void scrollTo(const TemplateList& list, int row);
