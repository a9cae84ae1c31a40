/*
 * Notes at which second the recharge window asks for its products after a purchase, and checks
 * that closing it ends the asking.
 */
#include "engine/Clock.h"
#include "messages/Recharge.pb.h"
#include "systems/events/ShopEvents.h"
#include "tests/windows/AllWindows.h"
#include "windows/shop/VipRechargeWindow.h"

using RechargeTest = AllWindows;

// The server may hear of a payment late: the window asks for half a minute, and stops when it closes.
TEST_F(RechargeTest, APaymentIsLookedForUntilItHasArrived) {
    std::vector<int> seconds;
    const int64_t start = engine::Clock::seconds();
    setRequestSink([&](const google::protobuf::Message& request, unsigned) {
        // Other requests pass by uncounted, also the window's own for products without the
        // looprefresh mark.
        const auto* products = dynamic_cast<const CS23901*>(&request);
        if (products && products->looprefresh()) seconds.push_back(int(engine::Clock::seconds() - start));
    });
    auto& window =
        static_cast<VipRechargeWindow&>(*WindowManager::m_pMySelf->GetWindowByName("VipRechargeWindow"));
    EventSystem::m_pMySelf->PushEvent(EventId::kShowRecharge);
    window.refreshAfterPurchase();
    player.wait(40);
    // Forty seconds is longer than the last expected request at 26, so an eighth would show up
    // here.
    ASSERT_EQ(seconds.size(), 7u);
    for (size_t i = 0; i < seconds.size(); i++)
        EXPECT_NEAR(seconds[i], std::vector({0, 2, 6, 11, 16, 21, 26})[i], 1);

    window.refreshAfterPurchase();
    EventSystem::m_pMySelf->PushEvent(EventId::kCloseRecharge);
    player.wait(40);
    // The second purchase asks once immediately, which makes eight; a window still asking after
    // its close would add more.
    EXPECT_EQ(seconds.size(), 8u);
    setRequestSink(nullptr);
}
