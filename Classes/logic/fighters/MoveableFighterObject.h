#pragma once

#include "logic/fighters/FighterObject.h"

// A fighter who walks: he stays on the map's way, pushes those aside who run into him, and knows who touches
// him.
class MoveableFighterObject : public FighterObject {
public:
    void Tick() override;
    using FighterObject::PushCommand;
    void PushCommand(int command, void* payload) override;
    virtual void OnMoveLRCommandHandler(void* payload);     // eCommand_Move
    virtual void OnMoveToCommandHandler(void* payload);     // eCommand_MoveTo
    std::vector<FighterObject*> FindAroundFighter() const;  // nearer than half of his hit width
    void PushAroundFighter();

private:
    void EndContacts();
    void StayInWalkArea();
    void StayInScene();
};
