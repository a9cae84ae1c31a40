/*
 * Wraps a C file handle that is opened by a mode number, and reads whole files with it. A null
 * m_file means closed, and the operations check for it before they use the handle.
 */
#include "base/FileLoader.h"

namespace vestra_win {

bool FileLoader::load(const char* path, int mode) {
    static const char* const kModes[] = {"rb", "wb", "ab", "wb+", "ab+"};
    // The previous file is closed first, so a failed load also leaves the loader closed.
    unload();
    if (mode < kRead || mode > kReadAppend) return false;
    // Modes count from 1 and the table from 0: kReadAppend, 5, picks entry 4, "ab+". The range
    // check above keeps the index inside the table.
    m_file = std::fopen(path, kModes[mode - kRead]);
    if (!m_file) return false;
    // Lengths travel as 32 bits. A folder, which opens for reading as well, has a length beyond all bounds.
    long size = length();
    if (size < 0 || size >= 0xF0000000L) {
        unload();
        return false;
    }
    m_mode = mode;
    return true;
}

void FileLoader::unload() {
    if (m_file) std::fclose(m_file);
    m_file = nullptr;
    m_mode = kClosed;
}

long FileLoader::length() {
    if (!m_file) return 0;
    // The size is found by going to the end; the position is then put back, so reading can go on
    // where it was.
    long position = std::ftell(m_file);
    std::fseek(m_file, 0, SEEK_END);
    long size = std::ftell(m_file);
    std::fseek(m_file, position, SEEK_SET);
    return size;
}

int FileLoader::seek(unsigned long offset) {
    return m_file ? std::fseek(m_file, long(offset), SEEK_SET) : 0;
}
long FileLoader::tell() {
    return m_file ? std::ftell(m_file) : 0;
}

unsigned int FileLoader::read(char* buffer, unsigned int length) {
    return m_file ? static_cast<unsigned int>(std::fread(buffer, 1, length, m_file)) : 0;
}

unsigned int FileLoader::write(const char* bytes, unsigned int length) {
    return m_file ? static_cast<unsigned int>(std::fwrite(bytes, 1, length, m_file)) : 0;
}

unsigned int FileLoader::write(const char* text) {
    return write(text, static_cast<unsigned int>(std::strlen(text)));
}

int FileLoader::flush() {
    return m_file ? std::fflush(m_file) : 0;
}

}  // namespace vestra_win

std::string ReadTxTContent(const char* path) {
    vestra_win::FileLoader file;
    if (!file.load(path, vestra_win::FileLoader::kRead)) return "";
    std::string content(file.length(), '\0');
    // Cuts off the zeros left over when fewer bytes arrive than the length promised.
    content.resize(file.read(content.data(), static_cast<unsigned int>(content.size())));
    return content;
}
