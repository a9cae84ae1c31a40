/*
 * Creates two objects of a singleton class and drops them in turn.
 */
#include "base/Singleton.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

struct Table {
    virtual ~Table() = default;
    virtual int rows() const = 0;
    int padding = 0;
};

struct HeroTable : Table, vestra_win::Singleton<HeroTable> {
    int rows() const override { return 5; }
};

}  // namespace

TEST(Singleton, ThePointerFollowsTheLatestObject) {
    EXPECT_EQ(HeroTable::m_pMySelf, nullptr);
    auto first = std::make_unique<HeroTable>();
    EXPECT_EQ(HeroTable::m_pMySelf->rows(), 5);
    auto second = std::make_unique<HeroTable>();
    // The older object goes first: its destructor must not clear a pointer that by now belongs to
    // the newer one.
    first.reset();
    EXPECT_EQ(HeroTable::m_pMySelf, second.get());
    second.reset();
    EXPECT_EQ(HeroTable::m_pMySelf, nullptr);
}
