/*
 * Puts icons into six places and writes about the chosen one beside them. show() takes over the
 * pieces, binds the places and picks the first piece; choose() then works from m_pieces alone, so
 * later taps need no new data.
 */
#include "windows/social/LookOverPlayerWindow/WornPieces.h"

#include "ui/AnimationEx.h"
#include "ui/Texts.h"

static const char* const kName = "heroview/info/equip/name";
static constexpr int kPlaces = 6, kLines = 4;
static constexpr int kGlow = 1015;

// Clears each place before lighting one, so a second call moves the glow. An index outside the
// list, such as -1, only clears.
void glowAt(const Form& window, const std::vector<std::string>& places, int chosen) {
    for (int i = 0; i < int(places.size()); ++i) {
        engine::Widget* place = window.find(places[size_t(i)]);
        cleanEffectOnNode(place);
        if (i == chosen) addEffectToNode(place, kGlow, true, true, 2);
    }
}

static std::vector<std::string> placeNames() {
    std::vector<std::string> places;
    for (int i = 0; i < kPlaces; ++i)
        places.push_back("heroview/info/equip/" + std::to_string(i) + "/bg");
    return places;
}

void WornPieces::show(std::map<int, Piece> pieces) {
    m_pieces = std::move(pieces);
    const std::vector<std::string> places = placeNames();
    for (int i = 0; i < kPlaces; ++i) {
        engine::Widget* place = find(places[size_t(i)]);
        place->removeAllChildren();
        // The handler holds this, so the object must stay at its address while the page can be
        // tapped. It looks into m_pieces at the tap, and an empty place does nothing.
        bindClick(places[size_t(i)], [this, i] {
            if (m_pieces.count(i)) choose(i);
        });
        auto piece = m_pieces.find(i);
        if (piece == m_pieces.end()) continue;
        WidgetItemIconEx* icon = piece->second.icon;
        icon->setTouchEnabled(false);  // the place is what is touched
        icon->setPosition(place->getMiddle());
        place->addChild(icon);
    }
    // The map is sorted by place: with pieces at 2 and 4, place 2 is chosen. -1 stands for none.
    choose(m_pieces.empty() ? -1 : m_pieces.begin()->first);
}

void WornPieces::choose(int place) {
    glowAt(*this, placeNames(), place);
    auto chosen = m_pieces.find(place);
    const bool isThere = chosen != m_pieces.end();
    // With nothing chosen this is an empty Piece, and the same lines below then blank the name and
    // hide the properties.
    const Piece piece = isThere ? chosen->second : Piece();

    setFittingText(kName, piece.name);
    setTextColor(kName, qualityColor(piece.quality));
    setShownIfThere("Label_bag_noequip", !isThere);
    auto showNumber = [&](const std::string& label, int number) {
        engine::Widget* text = findIfThere(label);
        if (!text) return;  // spars have fewer
        setText(label, number);
        // With its caption, unless they stand right in the page.
        (text->getParent() == widget() ? text : text->getParent())->setVisible(isThere);
    };
    showNumber("Image_equip_show_zizhi_value", piece.aptitude);
    showNumber("Image_equip_show_lv_value", piece.level);
    showNumber("Image_equip_show_lv_limit_value", piece.levelLimit);
    for (int i = 0; i < kLines; ++i) {
        const std::string label = "Image_equip_show_prop_" + std::to_string(i);
        const bool isUsed = i < int(piece.properties.size());
        setShown(label, isUsed);
        if (!isUsed) continue;
        auto [property, value] = piece.properties[size_t(i)];
        setText(label, getPropertyName(property) + " +" + std::to_string(value));
    }
}
