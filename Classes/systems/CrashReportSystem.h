#pragma once

#include "base/Singleton.h"

// Keeps the place of a crash reporter: created before every other system, collects nothing yet.
class CrashReportSystem : public vestra_win::Singleton<CrashReportSystem> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    // Agreed with callers elsewhere
    void OnProcessExceptionHandler() {}
    void OnProcessExceptionHandler2() {}
};
