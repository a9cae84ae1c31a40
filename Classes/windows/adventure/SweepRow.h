#pragma once

#include "ui/Form.h"

// The battles of a sweep appear one by one: the row's panel flies from the right into the middle of its row.
void flyIn(const Form& row);
