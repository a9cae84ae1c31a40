#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "ui/Form.h"

// The bar at the top of windows that fill the screen: the way back, the title, and what the player has. He
// can touch diamonds, gold and energy to get more of them. The amounts follow his state by themselves.
//     WindowTopTitle::addTo(*this, "ql_resource/image/ui/zi_hecheng.png", [this] { leave(); }, 0, 1, 2);
class WindowTopTitle : public engine::Widget, public Form {
public:
    enum Amount {
        Diamonds = 0,
        Gold = 1,
        Energy = 2,
        CorpsCoins = 3,
        Medals = 4,
        ArenaPoints = 5,
        SparEnergy = 6,
    };

    static WindowTopTitle* create(const std::string& titleImage, std::function<void()> onBack) {
        return engine::make<WindowTopTitle>(titleImage, std::move(onBack));
    }
    // The same in one go, for onLoad: the bar stands in the window and shows these amounts.
    template <class... Types>
    static WindowTopTitle* addTo(const Form& window, const std::string& titleImage,
                                 std::function<void()> onBack, Types... types) {
        WindowTopTitle* bar = create(titleImage, std::move(onBack));
        bar->setShowType(types...);
        window.widget()->addChild(bar);
        return bar;
    }
    bool init(const std::string& titleImage, std::function<void()> onBack);
    ~WindowTopTitle() override;

    // Up to four of the amounts above. They stand in the order of their numbers; -1 ends the list.
    template <class... Types>
    void setShowType(Types... types) {
        showAmounts({int(types)...});
    }
    void setTitle(const std::string& image);                 // empty: none
    void hideBackground();                                   // what the window shows goes on behind the bar
    void setRemdmeCallBack(std::function<void()> onReadme);  // a button for the window's rules

    engine::Widget* getPlace(Amount amount) const;  // for what flies there; null when it isn't shown

    // For amounts that change without the player's properties.
    void updateValueChange();
    void updateValueChange_ByType(int type, int64_t value = -1);  // -1: what he has

private:
    void showAmounts(const std::vector<int>& types);
    void showAmount(const Form& place, int type);

    std::map<int, Form> m_places;  // by type
};
