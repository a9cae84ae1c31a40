/*
 * Walks the resource folders once and remembers where files are, how large they are and, where it
 * pays, what is in them. The constructor goes through the folders in order and hands what it finds
 * to add(), which takes unchanged files over from the earlier stock and sends the others to
 * read(). That keeps a picture's size or a content, packed if this makes it smaller; unpack()
 * reverses pack(). A null content, as for pictures, sounds, very large files and failed reads,
 * sends the caller to the disk.
 */
#include "engine/Stock.h"

#include <sys/stat.h>
#include <zlib.h>

#include <cstdio>
#include <cstring>
#include <filesystem>

#include "engine/Log.h"
#include "engine/PictureSize.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

// Nothing that a game reads in one piece is larger.
constexpr int64_t kLargest = 32 << 20;
// Packed content begins with its real size.
constexpr size_t kSizeBytes = 4;

// Sounds and films, by their first bytes: their names may say something else.
bool isSound(const char* head) {
    for (const char* mark : {"RIFF", "OggS", "fLaC", "ID3"})
        if (std::memcmp(head, mark, std::strlen(mark)) == 0) return true;
    const auto first = uint8_t(head[0]), second = uint8_t(head[1]);
    // An MPEG frame starts with eleven set bits: 0xFF 0xFB passes, as 0xFB & 0xE0 is 0xE0.
    const bool isMpeg = first == 0xFF && (second & 0xE0) == 0xE0 && second != 0xFE;  // that one begins a text
    return isMpeg || std::memcmp(head + 4, "ftyp", 4) == 0;
}

// Fonts stay open as long as the game runs, and hardly get smaller.
bool isFont(const char* head) {
    for (const char* mark : {"OTTO", "true", "ttcf"})
        if (std::memcmp(head, mark, 4) == 0) return true;
    return std::memcmp(head, "\0\1\0\0", 4) == 0;
}

std::string pack(const std::string& content) {
    uLongf length = compressBound(uLong(content.size()));
    std::string packed(kSizeBytes + length, '\0');
    const auto size = uint32_t(content.size());
    std::memcpy(packed.data(), &size, kSizeBytes);
    int result =
        compress2(reinterpret_cast<Bytef*>(&packed[kSizeBytes]), &length,
                  reinterpret_cast<const Bytef*>(content.data()), uLong(content.size()), Z_BEST_SPEED);
    // Returned as it came, the content is not smaller, so read() marks it as not packed.
    if (result != Z_OK) return content;
    packed.resize(kSizeBytes + length);
    packed.shrink_to_fit();
    return packed;
}

// The size of a picture, or the content of anything else that is no sound or film.
void read(const std::string& path, Stock::File& file) {
    std::FILE* stream = std::fopen(path.c_str(), "rb");
    if (!stream) return;
    file.picture = readPictureSize(stream);
    char head[8] = {};
    // Looking for the picture size has moved the stream.
    std::rewind(stream);
    const size_t count = std::fread(head, 1, sizeof head, stream);
    if (file.picture == Size() && !isSound(head) && file.size <= kLargest) {
        std::string content(size_t(file.size), '\0');
        std::memcpy(content.data(), head, std::min(count, content.size()));
        size_t length = count;
        if (content.size() > count) length += std::fread(&content[count], 1, content.size() - count, stream);
        // A file that got shorter since stat() keeps a null content. An empty file gets an empty
        // string, which is not null.
        if (length == content.size()) {
            // With a font left unpacked, unpack() hands out the stored string itself instead of a
            // new copy per call.
            std::string packed = isFont(head) ? content : pack(content);
            // Ten bytes would not shrink: the size takes 4, zlib's header 2 and its checksum 4
            // before any data.
            file.isPacked = packed.size() < content.size();
            file.content =
                std::make_shared<std::string>(file.isPacked ? std::move(packed) : std::move(content));
        }
    }
    std::fclose(stream);
}

}  // namespace

Stock::Stock(std::vector<std::string> folders, const std::string& leftOut, const Stock* earlier)
    : m_folders(std::move(folders)) {
    for (size_t folder = 0; folder < m_folders.size(); ++folder) {
        const std::string& root = m_folders[folder];
        std::error_code error;
        fs::recursive_directory_iterator entry(root, fs::directory_options::follow_directory_symlink, error),
            end;
        for (; !error && entry != end; entry.increment(error)) {
            const std::string path = entry->path().string();
            // Kept apart from `error`, so that one unreadable entry does not end the walk; add()
            // drops it when stat() fails.
            std::error_code none;
            if (entry->is_directory(none)) {
                if (path + "/" == leftOut) entry.disable_recursion_pending();
            } else {
                add(folder, path.substr(root.size()), earlier);
            }
        }
        if (error && !root.empty())
            log("%s: cannot be looked through: %s", root.c_str(), error.message().c_str());
    }
}

void Stock::add(size_t folder, const std::string& name, const Stock* earlier) {
    if (m_files.count(name)) return;  // hidden
    const std::string path = m_folders[folder] + name;
    struct stat status {};
    if (::stat(path.c_str(), &status) != 0 || !S_ISREG(status.st_mode)) return;
    File file;
    file.folder = folder;
    file.size = status.st_size;
    file.changed = int64_t(status.st_mtim.tv_sec) * 1000000000 + status.st_mtim.tv_nsec;
    // Asked by the full path, since the earlier stock may have other folders; for the same reason
    // `folder` is set again after the copy. The copy shares the content.
    const File* before = earlier ? earlier->find(path) : nullptr;
    if (before && before->size == file.size && before->changed == file.changed) {
        file = *before;
        file.folder = folder;
    } else {
        read(path, file);
    }
    m_files.emplace(name, std::move(file));
}

// The file has to come from this stock, as its `folder` is an index into m_folders.
std::string Stock::path(const std::string& relativeName, const File& file) const {
    const std::string& folder = m_folders[file.folder];
    std::string path;
    path.reserve(folder.size() + relativeName.size());
    return path.append(folder).append(relativeName);
}

const Stock::File* Stock::find(const std::string& name) const {
    if (name.empty()) return nullptr;
    if (name[0] != '/') {
        auto file = m_files.find(name);
        return file == m_files.end() ? nullptr : &file->second;
    }
    for (size_t folder = 0; folder < m_folders.size(); ++folder) {
        const std::string& root = m_folders[folder];
        if (root.empty() || name.compare(0, root.size(), root) != 0) continue;
        auto file = m_files.find(name.substr(root.size()));
        // A file hidden by an earlier folder is not found by its full path either: with x.png in
        // both "/a/" and "/b/", "/b/x.png" gives null.
        if (file != m_files.end() && file->second.folder == folder) return &file->second;
    }
    return nullptr;
}

Stock::Content Stock::unpack(const File& file) {
    if (!file.isPacked) return file.content;
    uint32_t size = 0;
    std::memcpy(&size, file.content->data(), kSizeBytes);
    auto content = std::make_shared<std::string>(size, '\0');
    uLongf length = size;
    uncompress(reinterpret_cast<Bytef*>(content->data()), &length,
               reinterpret_cast<const Bytef*>(&(*file.content)[kSizeBytes]),
               uLong(file.content->size() - kSizeBytes));
    return content;
}

}  // namespace engine
