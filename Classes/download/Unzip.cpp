#include "download/Unzip.h"

#include <minizip/unzip.h>
#include <unistd.h>

#include <filesystem>

#include "download/IFerrowManager.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace fs = std::filesystem;

namespace ferrow {

namespace {

const char* const kLive = "download";
const char* const kUnpacking = "download.part";  // an archive being unpacked
const char* const kComplete = "download.ready";  // unpacked whole; on the way to kLive

bool isFolder(const fs::path& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

struct Unpacker {
    unzFile archive;
    fs::path live;
    fs::path target;
    const std::function<bool()>& isStopped;
    UnzipLimits limits;

    int unpackAll();
    int unpackEntry();
    int unpackFile(const fs::path& path);
};

int Unpacker::unpackAll() {
    unz_global_info64 info;
    if (unzGetGlobalInfo64(archive, &info) != UNZ_OK) return -2;
    if (static_cast<long long>(info.number_entry) > limits.entries) return -10;
    if (!engine::Files::makeFolder(target)) return -4;
    for (ZPOS64_T i = 0; i < info.number_entry; ++i) {
        if (isStopped()) return -12;
        if (int code = unpackEntry()) return code;
        if (i + 1 < info.number_entry && unzGoToNextFile(archive) != UNZ_OK) return -9;
    }
    return 0;
}

int Unpacker::unpackEntry() {
    char buffer[512];
    unz_file_info64 info;
    if (unzGetCurrentFileInfo64(archive, &info, buffer, sizeof buffer, nullptr, 0, nullptr, 0) != UNZ_OK)
        return -3;
    if (info.size_filename == 0 || info.size_filename >= sizeof buffer) return -3;
    std::string name(buffer, info.size_filename);
    if (!engine::Files::isSafeName(name)) {
        engine::log("update archive: an entry leads out of its folder, nothing is unpacked");
        return -6;
    }
    if (name.back() == '/') return engine::Files::makeFolder(target / name) ? 0 : -4;

    // A folder comes before its files, in this archive or in an earlier one.
    fs::path folder = (target / name).parent_path();
    if (!isFolder(folder)) {
        if (!isFolder((live / name).parent_path())) return -6;
        if (!engine::Files::makeFolder(folder)) return -4;
    }
    if (unzOpenCurrentFile(archive) != UNZ_OK) return -5;
    int code = unpackFile(target / name);
    // Closing compares the checksum.
    if (unzCloseCurrentFile(archive) != UNZ_OK && code == 0) code = -8;
    return code;
}

int Unpacker::unpackFile(const fs::path& path) {
    std::FILE* file = std::fopen(path.c_str(), "wb");
    if (!file) return -6;
    int code = 0;
    char buffer[8192];
    while (code == 0) {
        int count = unzReadCurrentFile(archive, buffer, sizeof buffer);
        if (count == 0) break;
        limits.bytes -= count;
        if (count < 0) {
            code = -8;
        } else if (limits.bytes < 0) {
            code = -10;
        } else if (isStopped()) {
            code = -12;
        } else if (std::fwrite(buffer, 1, count, file) != size_t(count)) {
            code = -7;
        }
    }
    // On the disk before the new version is noted down: a phone may lose its power at any time.
    if (std::fflush(file) != 0 || fsync(fileno(file)) != 0) code = code ? code : -7;
    if (std::fclose(file) != 0) code = code ? code : -7;
    return code;
}

// Moves every file to its place among those of earlier updates. Can be repeated after an interruption.
bool moveToPlace(const std::string& documentDir) {
    const fs::path source = documentDir + kComplete, live = documentDir + kLive;
    if (!isFolder(source)) return true;
    std::error_code error;
    fs::create_directories(live, error);
    for (fs::recursive_directory_iterator entry(source, error), end; !error && entry != end;
         entry.increment(error)) {
        fs::path place = live / entry->path().lexically_relative(source);
        bool toFolder = isFolder(entry->path());
        // What was a file may have become a folder, or the other way round.
        if (isFolder(place) != toFolder) fs::remove_all(place, error);
        if (toFolder) {
            fs::create_directories(place, error);
        } else {
            fs::rename(entry->path(), place, error);
        }
        if (error) break;
    }
    if (!error) fs::remove_all(source, error);
    if (error)
        engine::log("update archive: its files cannot move to their places: %s", error.message().c_str());
    return !error;
}

}  // namespace

int UnzipDownloadedZip(const std::string& path, const std::string& documentDir,
                       const std::function<bool()>& isStopped, const UnzipLimits& limits) {
    unzFile archive = unzOpen64(path.c_str());
    if (!archive) return -1;
    FinishInterruptedUpdate(documentDir);
    const std::string target = documentDir + kUnpacking;
    Unpacker unpacker{archive, documentDir + kLive, target, isStopped, limits};
    int code = unpacker.unpackAll();
    unzClose(archive);
    if (code == 0) {
        std::error_code error;
        fs::rename(target, documentDir + kComplete, error);
        if (error || !moveToPlace(documentDir)) code = -11;
    }
    engine::Files::removeTree(target);
    return code;
}

void FinishInterruptedUpdate(const std::string& documentDir) {
    engine::Files::removeTree(documentDir + kUnpacking);
    moveToPlace(documentDir);
}

}  // namespace ferrow
