#pragma once

#include "engine/Skeleton.h"
#include "engine/TextInput.h"
#include "ui/IWindow.h"

struct AvatarData;
struct HeroItemData;

// A new player chooses one of the two leads, watches what he can do, and gives him a name. It closes when the
// server has created the role.
class CreatePlayerWindow : public IWindow, public engine::EditBoxDelegate {
public:
    CreatePlayerWindow();
    static std::set<int> models();  // of the figures that it shows

protected:
    void onLoad() override;
    void onTick() override;

private:
    void addNameBox();
    void editBoxEditingDidBegin(engine::EditBox* box) override;
    void editBoxEditingDidEnd(engine::EditBox* box) override;
    void create();

    // The choice
    void addLeads();
    void select(int role);
    void moveLead(const char* name, engine::Vec2 position, float scale, uint8_t opacity);
    void swipe(float way);

    // The chosen one shows what he can do.
    void buildPreview();
    bool play(int avatarAnimation);
    void showNextMove();
    bool showSkill(int skillId);
    const HeroItemData* hero() const;  // null when the tables lack him
    const AvatarData* avatar() const;

    int m_role = 1;
    std::string m_nameBefore;  // while another one is typed
    engine::Weak<engine::Skeleton> m_preview;
    bool m_isBusy = false;  // it shows something
    int m_idleFrames = 0;
    int m_move = 0;  // the next one to show
};
