/*
 * A fixture that names its package after the running test.
 */
#pragma once

#include <gtest/gtest.h>

#include "SmallGame.h"

struct Stage : testing::Test, SmallGame {
    Stage() : SmallGame(testing::UnitTest::GetInstance()->current_test_info()->name()) {}
};
