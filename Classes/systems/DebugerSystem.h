#pragma once

#include <memory>

#include "base/Singleton.h"

// Counts something about one side of the running game.
class IDebuger {
public:
    explicit IDebuger(int type) : m_type(type) {}
    virtual ~IDebuger() = default;
    virtual bool Init() { return true; }
    virtual void Tick() { ++m_ticks; }
    virtual void Destroy() {}

    long long GetTickCount() const { return m_ticks; }

    // Agreed with callers elsewhere
    int GetDebugerType() const { return m_type; }

private:
    int m_type;
    long long m_ticks = 0;
};

// The traffic of game requests, reported by the network system. While the frame rate is shown it pushes an
// event every two seconds, so that the display can be refreshed.
class NetDebuger : public IDebuger {
public:
    NetDebuger() : IDebuger(1) {}
    void Tick() override;

    void SendPacket(int bytes) { m_sent += bytes; }
    void RecvPacket(int bytes) { m_received += bytes; }
    void SetNetDelayTime(float seconds) { m_delay = seconds; }

    long long GetSendBytes() const { return m_sent; }
    long long GetRecvBytes() const { return m_received; }
    float GetNetDelayTime() const { return m_delay; }  // how long the last transfer took

private:
    long long m_sent = 0;
    long long m_received = 0;
    long long m_lastReport = 0;
    float m_delay = 0;
};

class RenderDebuger : public IDebuger {
public:
    RenderDebuger() : IDebuger(2) {}
};

class LogicDebuger : public IDebuger {
public:
    LogicDebuger() : IDebuger(3) {}
};

class DebugerSystem : public vestra_win::Singleton<DebugerSystem> {
public:
    bool Init();
    void Tick();
    void Destroy();

    NetDebuger* GetNetDebuger() { return m_net.get(); }  // null before Init and after Destroy

private:
    std::unique_ptr<NetDebuger> m_net;
    std::unique_ptr<RenderDebuger> m_render;
    std::unique_ptr<LogicDebuger> m_logic;
};
