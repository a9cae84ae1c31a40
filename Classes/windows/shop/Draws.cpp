/*
 * Answers from the lottery state, read anew for a price or a free draw, and sends the request; a
 * draw missing there is neither free nor priced.
 */
#include "windows/shop/Draws.h"

#include "messages/Lotteries.pb.h"
#include "state/LotteryDataManager.h"
#include "systems/Requests.h"
#include "ui/Purse.h"

static const _LOTTERY_DATA_* drawOf(int type) {
    return lottery().GetDataByType(type);
}

bool isDrawFree(int type) {
    const _LOTTERY_DATA_* draw = drawOf(type);
    return draw && type != kActivityDraw && draw->m_nRemainFreeDrawTimes > 0;
}

int64_t priceOfDraw(int type, bool isSeries, bool isFive) {
    const _LOTTERY_DATA_* draw = drawOf(type);
    if (!draw) return 0;
    // `isSeries` makes no difference here. Widened before multiplying, so a large price can't
    // overflow: 300 becomes 1500 for five.
    if (type == kActivityDraw) return int64_t(draw->m_nDrawConsume) * (isFive ? 5 : 1);
    return isSeries ? draw->m_nSeriesDrawConsume : draw->m_nDrawConsume;
}

bool canPayDraw(int type, int64_t price) {
    return type == kGoldDraw ? canPayGold(price) : canPayDiamonds(price);
}

void askForDraw(int type, bool isSeries) {
    CS22103 request;
    request.set_drawtype(type);
    request.set_drawmode(isSeries ? draw_series : draw_once);
    send(request);
}
