// The growth fund: bought once, it pays back with the player's levels.

#include "messages/Gifts.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/WelfareDataManager.h"
#include "systems/Requests.h"
#include "tables/WelfareTables.h"
#include "ui/Purse.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/shop/WelfareWindow/WelfareWindow.h"

namespace {

constexpr int kBigFund = 2;
enum TextId { kNotice = 57, kFromVip = 408, kPaysBack = 409, kAtLevel = 410, kBeforeQuestions = 429 };

const TDataManager<GiftGrowthFundData>& funds() {
    return *TDataManager<GiftGrowthFundData>::m_pMySelf;
}

}  // namespace

// An id of 0, or one that the table does not know, counts as no fund bought and leads to the cards
// for sale. Each widget is set in both cases, so the page can switch over after a purchase.
void WelfareWindow::showGrowthFund() {
    const int fundId = welfare().getWelfareData().fundid();
    const GiftGrowthFundData* bought = fundId > 0 ? funds().GetDataByID(fundId) : nullptr;
    setShown("Panel_Fund_Special", true);
    setShown("Panel_Fund_NotBuy", !bought);
    setShown("Image_Dialogue_0", !bought);
    setShown("Image_Dialogue_1", bought != nullptr);
    setShown("Image_Current_Des", bought != nullptr);
    if (bought)
        showFundLevels(*bought);
    else
        showFundCards();
}

void WelfareWindow::showFundCards() {
    // The layout decides how many cards there are: the loop ends at the first missing name. Cards
    // beyond the table's rows are hidden.
    for (int i = 0; findIfThere(numbered("Image_Fond_", i)); ++i) {
        const Form card = part(numbered("Image_Fond_", i));
        // Taken by position, so cards follow the table's order. The fund's id can differ from it,
        // and is what the button passes on.
        const GiftGrowthFundData* fund = funds().GetDataByPos(unsigned(i));
        card.widget()->setVisible(fund != nullptr);
        if (!fund) continue;
        card.setText("Label_HowVip_Need", langText(kFromVip, fund->m_nVipLevel));
        card.setText("Label_HowDemond_Back", langText(kPaysBack, fund->m_nTotal));
        card.setText("Label_Fund_Buy_Value", fund->m_nPrice);
        card.bindClick("Button_Fund_Buy", [this, id = fund->m_nId] { onBuyFund(id); });
    }
}

// First the VIP level, then the diamonds, then the question. The request leaves just when the
// player confirms.
void WelfareWindow::onBuyFund(int fundId) {
    const GiftGrowthFundData& fund = *funds().GetDataByID(fundId);
    if (localPlayer().GetPlayerVIP() < fund.m_nVipLevel)
        return WidgetTip::ShowTip(langText(kFromVip, fund.m_nVipLevel));
    if (!canPayDiamonds(fund.m_nPrice)) return;
    // Each fund has its own question, found by its id: fund 1 uses text 430, fund 2 text 431. A
    // new fund needs a text at its number.
    WidgetMessageBox::DoModal(kNotice, langText(kBeforeQuestions + fundId, fund.m_nPrice),
                              MessageBoxType::ConfirmCancel, [fundId] {
                                  CS22905 request;
                                  request.set_fundid(fundId);
                                  send(request);
                              });
}

// The levels at which it pays are its gifts.
void WelfareWindow::showFundLevels(const GiftGrowthFundData& fund) {
    setText("Label_FundName", fund.m_strName);
    setText("Label_ReturnDiamond_Value", fund.m_nTotal);
    setShown("ListView_RewardHorizontal", true);
    const std::vector<WelfareItemData> gifts = welfareItems(fund.m_vecLevel);
    m_fundLevels.fill(int(gifts.size()), [&](const Form& row, int i) {
        const WelfareItemData& gift = gifts[size_t(i)];
        // The gains run parallel to m_vecLevel, not necessarily to the gifts, so the place is
        // looked up by level. With levels 10, 20 and 30, the gift for 20 takes m_vecGain[1],
        // wherever it stands in the list.
        const auto level = std::find(fund.m_vecLevel.begin(), fund.m_vecLevel.end(), gift.m_nId);
        const size_t place = size_t(level - fund.m_vecLevel.begin());
        row.setImage("Image_Item_Template_3",
                     fund.m_nId == kBigFund
                         ? "ql_resource/image/WelfareTitle/WelfareTitle_diban_fuli_07.png"
                         : "ql_resource/image/WelfareTitle/WelfareTitle_diban_fuli_05.png");
        // A level that is not found gets the place behind the last one. If there is no gain at a
        // place, 0 is shown instead of reading past the end.
        row.setText("Label_Diamond_Value",
                    place < fund.m_vecGain.size() ? fund.m_vecGain[place].m_llAmount : 0);
        // The gift's id is the level itself, and the same number is what onRecvReward() gets.
        row.setText("Label_How_Level_CanGet", langText(kAtLevel, gift.m_nId));
        showGiftButton(row, gift, [this, id = gift.m_nId] { onRecvReward(id); });
    });
}
