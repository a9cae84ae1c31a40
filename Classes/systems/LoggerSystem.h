#pragma once

#include <cstdarg>
#include <memory>
#include <mutex>
#include <string>

#include "base/Logger.h"
#include "base/Singleton.h"

// The game's log. The packaged configuration says which lines reach the console and which the day's log file.
// The writing operations may be called from any thread and before the system exists: then every line goes to
// the console. Formats are literals; texts from outside go in as arguments. Secrets and session ids stay out.
class LoggerSystem : public vestra_win::Singleton<LoggerSystem> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    static void LogTrace(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void LogDebug(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void LogInfo(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void LogProf(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void LogWaring(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void LogError(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void LogFatal(const char* format, ...) __attribute__((format(printf, 1, 2)));

private:
    static void write(int level, const char* format, va_list arguments);
    bool isWanted(int level);
    void deliver(int level, const char* line);

    std::mutex m_mutex;
    std::unique_ptr<vestra_win::ConsoleLogger> m_console;  // null: off
    std::unique_ptr<vestra_win::FileLogger> m_file;        // null: off; written at once, for crashes' sake
    int m_consoleLevel = 0;
    int m_fileLevel = 0;
    bool m_twoConsoles = false;  // standard output and the engine's log end in different places
};
