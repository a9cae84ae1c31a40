#pragma once

#include <cstdio>
#include <string>

namespace vestra_win {

// An open file. Used from one thread at a time; closes itself. On a closed one every operation answers 0.
class FileLoader {
public:
    enum Mode {
        kClosed = 0,
        kRead = 1,
        kWrite = 2,       // empties or creates
        kAppend = 3,      // creates
        kReadWrite = 4,   // empties or creates
        kReadAppend = 5,  // creates
    };

    FileLoader() = default;
    FileLoader(const FileLoader&) = delete;
    FileLoader& operator=(const FileLoader&) = delete;
    ~FileLoader() { unload(); }

    // False, and the loader stays closed, when the file cannot be opened or is too large (over 3.75 GiB).
    bool load(const char* path, int mode);
    void unload();

    int type() const { return m_mode; }
    long length();
    int seek(unsigned long offset);
    long tell();
    unsigned int read(char* buffer, unsigned int length);
    // The number of bytes written.
    unsigned int write(const char* bytes, unsigned int length);
    unsigned int write(const char* text);
    int flush();

private:
    std::FILE* m_file = nullptr;
    int m_mode = kClosed;
};

}  // namespace vestra_win

// The whole file; empty when it cannot be read.
std::string ReadTxTContent(const char* path);
