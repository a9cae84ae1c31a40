/*
 * Runs the byte-level helpers, from digests and hashes to a stream cipher, Base64 and file access,
 * against results known beforehand. Most tests walk a table of inputs and expected outputs, so a
 * new case is one more row. The MD5 and file loader tests also use real files in an output folder
 * made on demand. Call order matters where one cipher or loader object is used again and carries
 * its state along.
 */
#include <gtest/gtest.h>

#include "base/Base64.h"
#include "base/FileLoader.h"
#include "base/MD5Crypto.h"
#include "base/MyHash.h"
#include "base/Random.h"
#include "base/StreamCipher.h"
#include "engine/Files.h"
#include "tests/TestPaths.h"

using namespace vestra_win;

namespace {

// The pointer belongs to the string, which must outlive its use and stay unchanged meanwhile.
const unsigned char* bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::string outputFolder() {
    std::string folder = std::string(testpaths::kOutput) + "/base/";
    engine::Files::makeFolder(folder);
    return folder;
}

}  // namespace

TEST(Md5, PublishedDigests) {
    // The 80 digits run past MD5's block of 64 bytes, so that digest needs a second block.
    const std::pair<std::string, const char*> cases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"a", "0cc175b9c0f1b6a831c399e269772661"},
        {"message digest", "f96b697d7cb7938d525a2f31aaf161d0"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
    };
    for (const auto& [text, digest] : cases)
        EXPECT_EQ(MD5Crypto::md5(bytes(text), text.size()), digest);
}

TEST(Md5, PiecesAndFilesGiveTheSame) {
    std::string text(100000, 'm');
    std::string path = outputFolder() + "digest.bin";
    ASSERT_TRUE(engine::Files::write(path, text));
    MD5Crypto pieces;
    // The piece sizes run 1, 4, 13, 40, 121, 102, 45 and so on, between 1 and 131, so pieces end
    // at changing places within MD5's 64-byte blocks. The final + 1 keeps a size from becoming 0,
    // which would loop forever, and std::min trims the last piece to the text.
    for (size_t start = 0, size = 1; start < text.size(); start += size, size = size * 3 % 131 + 1)
        pieces.update(bytes(text) + start, std::min(size, text.size() - start));
    std::string whole = MD5Crypto::md5(bytes(text), text.size());
    EXPECT_EQ(pieces.final(), whole);
    EXPECT_EQ(MD5Crypto::md5(path.c_str()), whole);
    EXPECT_EQ(MD5Crypto::md5("/no/such/file"), "");
}

// Worked out by hand from the definitions; the text holds bytes from 0x80 on, which count as negative.
TEST(MyHash, KnownValues) {
    const std::pair<uint32_t (*)(const char*), uint32_t> cases[] = {
        {MyHash::rs_hash, 0x7b1659c8},  {MyHash::js_hash, 0x808e11ce},   {MyHash::pjw_hash, 0x5448fa2},
        {MyHash::elf_hash, 0x5448fa2},  {MyHash::bkdr_hash, 0xfeebe066}, {MyHash::sdbm_hash, 0x5dc5e326},
        {MyHash::djb_hash, 0xd62eb70f}, {MyHash::dek_hash, 0x9106f050},  {MyHash::bp_hash, 0x7cbc9a32},
        {MyHash::fnv_hash, 0xd5a28e74}, {MyHash::ap_hash, 0xb47feb25},
    };
    int number = 0;
    for (const auto& [hash, expected] : cases)
        EXPECT_EQ(hash("hero_Ärger42"), expected) << number++;
}

TEST(Random, SpreadsEvenly) {
    int counts[10] = {};
    // Each remainder is expected 1000 times with a standard deviation of about 30, so a tolerance
    // of 250 does not fail by chance.
    for (int i = 0; i < 10000; ++i)
        ++counts[Random::rand() % 10];
    for (int count : counts)
        EXPECT_NEAR(count, 1000, 250);
}

TEST(StreamCipher, PublishedVectors) {
    struct {
        std::string key, text, expected;
    } const cases[] = {{"Key", "Plaintext", "BBF316E8D940AF0AD3"},
                       {"Wiki", "pedia", "1021BF0420"},
                       {"Secret", "Attack at dawn", "459448701A190F4FA514250A38D4"}};
    for (const auto& c : cases) {
        Crypt cipher;
        cipher.Init(bytes(c.key), c.key.size());
        std::vector<unsigned char> buffer(c.text.begin(), c.text.end());
        cipher.tDecode(buffer.data(), buffer.size());
        std::string hex;
        for (unsigned char byte : buffer) {
            // Two hex digits and the closing zero.
            char digits[3];
            std::snprintf(digits, sizeof digits, "%02X", byte);
            hex += digits;
        }
        EXPECT_EQ(hex, c.expected);
        cipher.tDecode(buffer.data(), buffer.size());  // begins afresh, so it undoes itself
        EXPECT_EQ(std::string(buffer.begin(), buffer.end()), c.text);
    }
}

TEST(Base64, BothWays) {
    const std::pair<std::string, const char*> cases[] = {
        {"", ""},        {"f", "Zg=="},          {"fo", "Zm8="},
        {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {"\xFF\xFE", "//4="}};
    for (const auto& [plain, text] : cases) {
        EXPECT_EQ(base64_encode(bytes(plain), plain.size()), text);
        EXPECT_EQ(base64_decode(text), plain);
    }
    // Decoding ends at the first character outside the alphabet and returns what came before it.
    // Missing padding is accepted: "Zm8" carries 18 bits, which make two whole bytes, while the 6
    // bits of "Z" make none.
    EXPECT_EQ(base64_decode("Zm9v Zm9v"), "foo");
    EXPECT_EQ(base64_decode("Zm8"), "fo");
    EXPECT_EQ(base64_decode("Z"), "");
    EXPECT_EQ(base64_decode("?Zm9v"), "");
}

TEST(FileLoader, Modes) {
    std::string path = outputFolder() + "loader.txt";
    FileLoader file;
    EXPECT_FALSE(file.load("/no/such/file", FileLoader::kRead));
    EXPECT_FALSE(file.load(outputFolder().c_str(), FileLoader::kRead));  // a folder
    EXPECT_EQ(file.type(), 0);

    ASSERT_TRUE(file.load(path.c_str(), FileLoader::kWrite));
    EXPECT_EQ(file.length(), 0);
    file.write("hello");
    // The loader still holds the file from the write above. Loading again must finish that one
    // first, or "hello" would be missing from the final content.
    ASSERT_TRUE(file.load(path.c_str(), FileLoader::kAppend));
    // The count of 6 leaves out the exclamation mark.
    file.write(" world!", 6);
    file.unload();
    EXPECT_EQ(file.write("closed"), 0u);
    EXPECT_EQ(ReadTxTContent(path.c_str()), "hello world");

    ASSERT_TRUE(file.load(path.c_str(), FileLoader::kRead));
    char text[6] = "";
    // Moves past "hello " before asking for the length, which shows that length() leaves the
    // position where it was.
    file.seek(6);
    EXPECT_EQ(file.length(), 11);
    EXPECT_EQ(file.tell(), 6);
    EXPECT_EQ(file.read(text, 5), 5u);
    EXPECT_STREQ(text, "world");
}
