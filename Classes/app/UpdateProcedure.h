#pragma once

#include <memory>

#include "app/IProcedure.h"

class UpdateSystem;

// Brings the resources up to date before the login. UpdateSystem does the work, the update window speaks with
// it.
class UpdateProcedure : public IProcedure {
public:
    UpdateProcedure();
    ~UpdateProcedure() override;

    void Init() override;
    void Tick() override;
    void Destroy() override;
    void OnNetNonConnectedEventHandler() override;

private:
    void UpdateFailed();
    void UpdateFinished();
    void ChangeToLoginProcedure();

    std::unique_ptr<UpdateSystem> m_update;  // while the procedure runs
    bool m_isFinished = false;
};
