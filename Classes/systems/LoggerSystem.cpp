/*
 * Puts a level tag and the time before a log text and hands the line to a file logger, a console
 * logger and the engine's log. The public functions pass a level number to write, which builds the
 * line on the stack, and deliver sends it out. That number is also the index into kLevels, so the
 * table's order is the order of severity. One mutex guards both loggers; while no system object
 * exists, lines skip the thresholds and go to the engine's log.
 */
#include "systems/LoggerSystem.h"

#include <sys/stat.h>
#include <unistd.h>

#include <ctime>

#include "base/TextFormat.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace {

struct Level {
    const char* tag;
    int color;  // 0: as it is
};

constexpr Level kLevels[] = {
    {"[TRACE]", 0},  {"[_DEBUG]", 8}, {"[INFO]", 0},  {"[PROF]", 0},
    {"[WARING]", 0}, {"[ERROR]", 2},  {"[FATAL]", 1},
};
constexpr int kError = 5;
constexpr size_t kLineSize = 10240;

// A number outside 0 to 6 becomes 5, so a setting of 9 lets only error and fatal lines through
// instead of indexing past the table.
int levelFromConfig(const char* key) {
    int level = engine::Config::get().getInt(key, 0);
    return level < 0 || level >= int(std::size(kLevels)) ? kError : level;
}

// The engine's log writes to the error output. Where that and the standard output are one, a terminal as a
// rule, every line would be there twice.
bool outputsDiffer() {
    struct stat output {
    }, errors{};
    // If either stream can't be examined, the two count as one place, and only the engine's copy
    // is printed.
    if (fstat(STDOUT_FILENO, &output) != 0 || fstat(STDERR_FILENO, &errors) != 0) return false;
    return output.st_dev != errors.st_dev || output.st_ino != errors.st_ino;
}

}  // namespace

bool LoggerSystem::Init() {
    const engine::Config& config = engine::Config::get();
    m_consoleLevel = levelFromConfig("ConsoleLogLevel");
    m_fileLevel = levelFromConfig("FileLogLevel");
    if (config.getBool("FileLogMode")) {
        m_file = std::make_unique<vestra_win::FileLogger>();
        m_file->set_log_floder_name(engine::Files::get().writablePath());
        m_file->set_log_sub_name(config.getString("FileLogName", "QuillonApp"));
        m_file->set_log_ext_name(config.getString("FileLogExtName", "lc"));
        if (!m_file->open_log_file()) {
            engine::log("LoggerSystem: the log file cannot be opened, lines go to the console only");
            // Both isWanted and deliver test the pointer, so Init can go on without a file.
            m_file.reset();
        }
    }
    if (config.getBool("ConsoleLogMode")) m_console = std::make_unique<vestra_win::ConsoleLogger>();
    m_twoConsoles = outputsDiffer();
    engine::log("LoggerSystem Init Success");
    return true;
}

void LoggerSystem::Destroy() {
    std::lock_guard<std::mutex> guard(m_mutex);
    m_console.reset();
    engine::log("LoggerSystem Destroy Success");
    m_file.reset();
}

bool LoggerSystem::isWanted(int level) {
    std::lock_guard<std::mutex> guard(m_mutex);
    return (m_file && level >= m_fileLevel) || (m_console && level >= m_consoleLevel);
}

void LoggerSystem::write(int level, const char* format, va_list arguments) {
    // Saves formatting an unwanted line. The lock is released again on return, so deliver has to
    // test the loggers anew.
    if (m_pMySelf && !m_pMySelf->isWanted(level)) return;
    std::time_t now = std::time(nullptr);
    std::tm date{};
    localtime_r(&now, &date);

    char line[kLineSize];
    size_t start = std::snprintf(line, sizeof line, "%s%02d:%02d:%02d : ", kLevels[level].tag, date.tm_hour,
                                 date.tm_min, date.tm_sec);
    // With "[INFO]" the prefix takes 6 + 8 + 3 = 17 bytes, so room is 10222 and vsnprintf stores
    // at most 10221 characters and a terminator.
    size_t room = sizeof line - start - 1;  // one byte is kept for a line break
    std::vsnprintf(line + start, room, format, arguments);
    size_t length = start + fittingLength(line + start, room - 2);
    // Even an empty text leaves the prefix, so there is a last byte to look at.
    if (line[length - 1] != '\n') line[length++] = '\n';
    line[length] = 0;

    if (m_pMySelf)
        m_pMySelf->deliver(level, line);
    else
        engine::log("%s", line);
}

void LoggerSystem::deliver(int level, const char* line) {
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        if (m_file && level >= m_fileLevel) m_file->write(line);
        // Leaves the whole function: a line meant for the file alone doesn't reach the engine's
        // log either.
        if (!m_console || level < m_consoleLevel) return;
        if (m_twoConsoles) {
            if (kLevels[level].color) vestra_win::Console::set_text_color(kLevels[level].color);
            m_console->write(line);
            vestra_win::Console::reset_text_color();
        }
    }
    engine::log("%s", line);
}

#define WRITE_LINE(level)            \
    va_list arguments;               \
    va_start(arguments, format);     \
    write(level, format, arguments); \
    va_end(arguments)

void LoggerSystem::LogTrace(const char* format, ...) {
    WRITE_LINE(0);
}
void LoggerSystem::LogDebug(const char* format, ...) {
    WRITE_LINE(1);
}
void LoggerSystem::LogInfo(const char* format, ...) {
    WRITE_LINE(2);
}
void LoggerSystem::LogProf(const char* format, ...) {
    WRITE_LINE(3);
}
void LoggerSystem::LogWaring(const char* format, ...) {
    WRITE_LINE(4);
}
void LoggerSystem::LogError(const char* format, ...) {
    WRITE_LINE(kError);
}
void LoggerSystem::LogFatal(const char* format, ...) {
    WRITE_LINE(6);
}

#undef WRITE_LINE
