#pragma once

#include "tables/GoodsItem.h"
#include "ui/Form.h"

// The rewards that stand behind a caption in a row of missions or achievements: copies of the two small
// templates of the window, one for experience and one with an icon for everything else.
class MissionRewards {
public:
    MissionRewards() = default;
    explicit MissionRewards(const Form& window);  // in onLoad: hides the templates

    void show(engine::Widget* caption, const std::vector<GoodsItem>& rewards, bool onlyIcons = false) const;

private:
    Form copyExperience() const;
    Form copyItem(const GoodsItem& reward) const;

    engine::Weak<engine::Widget> m_experience;
    engine::Weak<engine::Widget> m_item;
};
