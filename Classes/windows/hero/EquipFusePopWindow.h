#pragma once

#include "ui/IWindow.h"

// What has come of melting equipment: what is left over when it has worked, or what could be saved when not.
class EquipFusePopWindow : public IWindow {
public:
    EquipFusePopWindow();

protected:
    void onLoad() override;

private:
    void showSuccess() const;
    void showFailure() const;
    void close() const;
};
