#pragma once

#include <string>

#include "base/FileLoader.h"

namespace vestra_win {

// Where log lines go. LoggerSystem decides which lines go where.
class ILogger {
public:
    virtual ~ILogger() = default;
    virtual bool write(const char* line) = 0;
};

// Standard output, lines as they are.
class ConsoleLogger : public ILogger {
public:
    bool write(const char* line) override;
};

// One file a day, "<folder><name>-20260131.<extension>". A file that has reached the maximum size is emptied
// when it is opened; while it is open it may grow beyond.
class FileLogger : public ILogger {
public:
    void set_log_floder_name(const std::string& folder) { m_folder = folder; }  // ends with "/"
    void set_log_sub_name(const std::string& name) { m_name = name; }
    void set_log_ext_name(const std::string& extension) { m_extension = extension; }

    bool open_log_file();
    bool write(const char* line) override;  // reaches the file at once
    void close_log_file();

    // Agreed with callers elsewhere
    void set_log_ext_time(bool dated) { m_dated = dated; }
    bool get_log_ext_time() const { return m_dated; }
    void set_log_max_size(long long bytes);  // 1024 and less are ignored

private:
    std::string m_folder;
    std::string m_name;
    std::string m_extension = "xyz";
    bool m_dated = true;
    long long m_maxSize = 1048576;
    FileLoader m_file;
};

// This platform's console has neither title nor colours.
class Console {
public:
    static void show(const char* text);
    static void set_text_color(int color) {}
    static void reset_text_color() {}

    // Agreed with callers elsewhere
    static void set_console_title(const char* title) {}
    static bool get_console_title(char* title, unsigned int size) { return true; }
};

// Agreed with callers elsewhere

// Reserved for a log server: takes lines and sends nothing.
class UDPLogger : public ILogger {
public:
    bool init_logger(const char* host, int port) { return true; }
    bool write(const char* line) override { return true; }
    void destroy_logger() {}
};

}  // namespace vestra_win
