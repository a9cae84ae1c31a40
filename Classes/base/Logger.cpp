/*
 * Sends log lines to standard output or to a file named after folder, name, date and extension.
 */
#include "base/Logger.h"

#include <ctime>

namespace vestra_win {

bool ConsoleLogger::write(const char* line) {
    return std::fputs(line, stdout) >= 0;
}

void FileLogger::set_log_max_size(long long bytes) {
    if (bytes > 1024) m_maxSize = bytes;
}

bool FileLogger::open_log_file() {
    std::string path = m_folder + m_name;
    if (m_dated) {
        // The date is taken only on opening, so a file open past midnight keeps its name.
        std::time_t now = std::time(nullptr);
        std::tm date{};
        localtime_r(&now, &date);
        char text[32];
        std::strftime(text, sizeof text, "-%Y%m%d", &date);
        path += text;
    }
    path += "." + m_extension;
    if (!m_file.load(path.c_str(), FileLoader::kAppend)) return false;
    if (m_file.length() < m_maxSize) return true;
    // The first load empties the full file, the second closes it and opens it again for appending.
    return m_file.load(path.c_str(), FileLoader::kWrite) && m_file.load(path.c_str(), FileLoader::kAppend);
}

bool FileLogger::write(const char* line) {
    unsigned int length = static_cast<unsigned int>(std::strlen(line));
    // A short write counts as failure, just as a failed flush does.
    return m_file.write(line, length) == length && m_file.flush() == 0;
}

void FileLogger::close_log_file() {
    m_file.unload();
}

void Console::show(const char* text) {
    std::puts(text);
}

}  // namespace vestra_win
