#pragma once

#include <cstdint>

#include "ui/WidgetItemIconEx.h"
#include "windows/hero/EquipLabels.h"

class EquipWindow;

// A page of the equipment window. Pages use the same names for their widgets, so each one looks for them only
// in its own layer. They are there between onLoad and onClose.
class EquipPage : public Form {
public:
    EquipPage(EquipWindow& window, const char* layer) : m_window(window), m_layer(layer) {}
    virtual ~EquipPage() = default;

    void load();
    virtual void onClose() {}

    virtual void show() = 0;  // the page has been opened, or what it shows has changed
    // The player has selected another hero, or another of his pieces.
    virtual void onHeroSelected() { show(); }
    virtual void onPieceSelected() { show(); }

protected:
    virtual void onLoad() = 0;

    EquipWindow& m_window;

private:
    const char* const m_layer;
};

// A page where a piece grows: by gold, in the forge, by refining. Its widgets have the page's name in theirs.
class EquipGrowthPage : public EquipPage {
public:
    EquipGrowthPage(EquipWindow& window, const char* layer, const char* name)
        : EquipPage(window, layer), m_name(name) {}

    void show() override;

protected:
    virtual void showPiece(const EquipItem& equip) = 0;

    std::string label(const char* what) const { return "Label_" + m_name + "_" + what; }
    engine::Widget* iconPlace() const { return find("Image_" + m_name + "_icon_bg"); }
    // What it gives, and what the next step adds.
    void showProperties(const EquipItem& equip, const std::map<int, double>& gains) const;
    // There is a next step; or it is as good as it gets, and a text says so.
    void showNextStep(bool hasOne) const;

private:
    const std::string m_name;
};

// What a step takes, on a button that leads to its sources. A plus lies over what the player has too little
// of.
WidgetItemIconEx* showMaterial(engine::Widget* button, int itemId, int64_t needed, int size, int plusEffect);
// An effect that plays once over a widget, together with others or instead of them.
void flash(engine::Node* node, int effectId, bool withOthers = false);
