#pragma once

#include "ui/Form.h"

// The mark that says how full a server is, on every widget that shows one.
void showServerState(const Form& widget, int status);
