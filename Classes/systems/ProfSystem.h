#pragma once

#include <cstdint>
#include <vector>

#include "base/Singleton.h"

// Measures named pieces of work, which may lie inside each other, and logs how long each took.
class ProfSystem : public vestra_win::Singleton<ProfSystem> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    void Start(const char* name);  // the name must last until End: a literal
    void End();                    // ends what was started last

private:
    struct Chunk {
        const char* name;
        uint64_t start;
    };
    std::vector<Chunk> m_chunks;
};

// Measures the piece of work in whose scope it stands. The name must last as long.
class ProfChunk {
public:
    explicit ProfChunk(const char* name) { ProfSystem::m_pMySelf->Start(name); }
    ~ProfChunk() { ProfSystem::m_pMySelf->End(); }
    ProfChunk(const ProfChunk&) = delete;
    ProfChunk& operator=(const ProfChunk&) = delete;
};
