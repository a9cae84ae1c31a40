#pragma once

#include "ui/Form.h"

// The battles of a sweep appear one by one: the row's panel flies from the right to its place, wherever the
// layout has it.
void flyIn(const Form& row);
