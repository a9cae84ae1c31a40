/*
 * Splits one large value into nearly equal segments and draws them with a fixed node for the
 * lowest segment and a pool of at most twelve nodes that the others take in turn. init sets the
 * segment sizes and makes the nodes. setCurrent then finds the segment in which the value ends,
 * fills its neighbours below, empties those above and reports its number.
 */
#include "logic/hud/MutiTopBar.h"

#include <algorithm>

#include "tables/Limits.h"

namespace {

// A multiple of the four repeating pictures, so a shared node always has the right colour: segment
// 13 takes the node of segment 1, and both need the same picture.
constexpr size_t kColours = 12;
constexpr size_t kShown = 4;  // bars that may peep out above and below the present one
constexpr int kBaseZ = 1000;

const char* pictureOf(size_t colour, bool world) {
    static const char* const kNarrow[] = {
        "ql_resource/image/battlewiget/hp_hong.png", "ql_resource/image/battlewiget/hp_zi.png",
        "ql_resource/image/battlewiget/hp_huang.png", "ql_resource/image/battlewiget/hp_lan.png",
        "ql_resource/image/battlewiget/hp_lv.png"};
    static const char* const kBroad[] = {
        "ql_resource/image/battlewiget/xuetiao_hong.png", "ql_resource/image/battlewiget/xuetiao_zi.png",
        "ql_resource/image/battlewiget/xuetiao_huang.png", "ql_resource/image/battlewiget/xuetiao_lan.png",
        "ql_resource/image/battlewiget/xuetiao_lv.png"};
    const size_t which = colour == 0 ? 0 : 1 + (colour - 1) % 4;
    return world ? kBroad[which] : kNarrow[which];
}

}  // namespace

bool MutiTopBar::init(int64_t total, int count, bool world) {
    Sprite::init();
    setCascadeOpacity(true);
    // With fewer points than bars a segment would have length 0, and setCurrent divides by that
    // length.
    if (count < 1 || total < count) count = 1;
    count = std::min(count, kMostBars);
    total = std::max<int64_t>(total, 1);
    m_vecSegment.assign(size_t(count), total / count);
    // The lowest segment takes the remainder, so the sum stays exact: 100 in 3 bars gives 34, 33
    // and 33.
    m_vecSegment[0] += total % count;

    const auto addBar = [this, world](size_t colour, int z) {
        TopBar* bar = TopBar::create("", pictureOf(colour, world), {1, 2}, true, 0.5f);
        addChild(bar, z, int(colour));
        return bar;
    };
    m_pBase = addBar(0, kBaseZ - 1);
    for (size_t i = 1; i <= std::min(kColours, m_vecSegment.size() - 1); ++i)
        m_vecPool.emplace_back(addBar(i, 0));
    return true;
}

TopBar* MutiTopBar::barOf(size_t segment) const {
    return segment == 0 ? m_pBase : m_vecPool[(segment - 1) % kColours];
}

void MutiTopBar::setCurrent(int64_t value, const std::function<void(int)>& onSegment, bool animate) {
    size_t current = 0;
    int64_t below = 0;
    // With segments of 34, 33 and 33, a value of 50 stops at index 1 with 34 below it, and that
    // bar shows 16 / 33, about 48 percent. A full value runs past the last index.
    while (current < m_vecSegment.size() && value >= below + m_vecSegment[current])
        below += m_vecSegment[current++];

    // Only those near the present bar can be seen; farther ones share its nodes.
    const size_t first = current > kShown ? current - kShown : 0;
    // The range holds nine segments at most, fewer than the pool, so no two of them want the same
    // node.
    const size_t last = std::min(current + kShown, m_vecSegment.size() - 1);
    std::vector<engine::Ref<TopBar>> farther = m_vecPool;
    for (size_t i = first; i <= last; ++i) {
        TopBar* bar = barOf(i);
        farther.erase(std::remove(farther.begin(), farther.end(), bar), farther.end());
        if (i > 0) bar->setLocalZ(kBaseZ + int(i));
        if (i < current)
            bar->setPercentage(100, false);
        else if (i == current)
            bar->setPercentage(
                float(100.0 * double(std::max<int64_t>(value - below, 0)) / double(m_vecSegment[i])),
                animate);
        else
            bar->setPercentage(0, animate);
    }
    for (const auto& bar : farther)  // a great blow may have gone through them
        bar->setPercentage(0, animate);
    if (current < m_vecSegment.size() && onSegment) onSegment(int(current) + 1);
}

void MutiTopBar::fadeOut(float delay, float time) {
    m_pBase->fadeOut(delay, time);
    for (const auto& bar : m_vecPool)
        bar->fadeOut(delay, time);
}
