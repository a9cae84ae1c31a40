/*
 * Loads a text table and leaves it to the derived manager to take in each row. Init gets the text
 * into m_text from a file or from the packed tables; both ways meet in LoadText, which cuts it
 * into lines and hands them to LoadData. What goes wrong passes through Report into m_errors.
 */
#include "tables/IDataManager.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "tables/DBSystem.h"

// Longest line, its end included.
static const size_t kLongestLine = 10240;
// A file that is damaged throughout need not fill the log.
static const size_t kMostErrors = 20;

int IDataManager::Init() {
    m_errors.clear();
    return m_bLoadFromDB ? LoadFromDB() : LoadFromFile();
}

// Destroy comes first because Init empties only the errors: in a TableRows the old rows would stay
// and the new ones would be added behind them.
int IDataManager::Reload() {
    Destroy();
    return Init();
}

int IDataManager::LoadFromFile() {
    std::optional<std::string> text = engine::Files::get().read(GetName());
    if (!text) {
        engine::log("IDataManager::LoadFromFile() find file error %s", GetName().c_str());
        Report(0, "there is no such file");
        return 0;
    }
    m_text = std::move(*text);
    if (m_bEncrypted && !DBSystem::CryptoBuffer(m_text)) {
        Report(0, "this is no scrambled file");
        return 0;
    }
    return LoadText();
}

int IDataManager::LoadFromDB() {
    if (!DBSystem::LoadDBTable(GetName(), m_text)) {
        Report(0, "there are no packed tables");
        return 0;
    }
    return LoadText();
}

int IDataManager::LoadText() {
    std::string& text = m_text;
    // Titles. They end with a CR, the LF behind it may be missing.
    size_t at = text.find('\r', 1);
    // Without a CR, find gives npos, which is above the limit too, so this one test also catches
    // an empty file.
    if (at >= kLongestLine) {
        Report(1,
               "the line of titles has no end; is the file scrambled, or are its lines not ended by CR LF?");
        return 0;
    }
    at++;
    if (at < text.size() && text[at] == '\n') at++;

    bool complete = true;
    for (int line = 2; at < text.size(); line++) {
        size_t end = text.find('\n', at);
        if (end == std::string::npos || end - at >= kLongestLine) {
            Report(line, end == std::string::npos ? "the last line has no end and is left out"
                                                  : "the line is too long: the table is cut off here");
            break;
        }
        // Taken before end moves. For a row at 100 with CR LF at 104 and 105, next is 106, end
        // steps back to 104 and the length is 4.
        size_t next = end + 1;
        if (end > at && text[end - 1] == '\r') end--;
        if (end - at < 2) {
            if (text.find_first_not_of(" \t\r\n", next) != std::string::npos)
                Report(line, "an empty line cuts off the rest of the table");
            break;
        }
        // Overwrites the CR or LF in m_text itself, so the row is also a C string and needs no
        // copy.
        text[end] = 0;
        m_reason.clear();
        if (!LoadData(&text[at], unsigned(end - at))) {
            Report(line, m_reason.empty() ? "the row is refused" : m_reason);
            complete = false;
        }
        at = next;
    }
    LoadAllDataFinish();
    if (!KeepsText()) ReleaseText();
    return complete;
}

bool IDataManager::ReadRow(const Table& table, const char* line, unsigned int length, void* row) {
    m_reason = table.read(line, length, row);
    return m_reason.empty();
}

bool IDataManager::CheckRow(const Table& table, const char* line, unsigned int length, int& id) {
    m_reason = table.check(line, length, id);
    return m_reason.empty();
}

void IDataManager::Report(int line, const std::string& problem) {
    // Lets 21 entries through: 20 problems and the closing "and more".
    if (m_errors.size() > kMostErrors) return;
    std::string text = GetName();
    if (m_errors.size() == kMostErrors)
        text += ": and more";
    else
        text += (line > 0 ? ", line " + std::to_string(line) : "") + ": " + problem;
    engine::log("%s", text.c_str());
    m_errors.push_back(text);
}
