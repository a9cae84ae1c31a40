/*
 * Keeps started pieces of work on a stack, so End closes the innermost one and inner pieces are
 * logged before those around them. End without a matching Start does nothing.
 */
#include "systems/ProfSystem.h"

#include "systems/LoggerSystem.h"
#include "systems/TimeSystem.h"

bool ProfSystem::Init() {
    LoggerSystem::LogInfo("Init ProfSystem Success\n");
    return true;
}

void ProfSystem::Destroy() {
    LoggerSystem::LogInfo("Destroy ProfSystem Success\n");
}

void ProfSystem::Start(const char* name) {
    m_chunks.push_back({name, TimeSystem::GetCurrentMicroSecond()});
}

void ProfSystem::End() {
    if (m_chunks.empty()) return;
    Chunk chunk = m_chunks.back();
    m_chunks.pop_back();
    // Microseconds become seconds: a difference of 1500000 is logged as 1.500000.
    float cost = float(int64_t(TimeSystem::GetCurrentMicroSecond() - chunk.start)) / 1000000;
    LoggerSystem::LogProf("chunk name=【%s】, cost time=【%f】\n", chunk.name, cost);
}
