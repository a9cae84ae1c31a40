// The stand-in server: what the game and its tests talk to where no real server is. It answers the login and
// the game address, serves the files below "files/", keeps the push channel, and misbehaves when told to.
// Only this machine can reach it.
//
//     standin [HTTP port] [push port]      0 or nothing: any free port; the first line it writes names both
//
// While it runs, it takes orders, for example from `curl -d "" ...` (parameters but `kind` are optional):
//     POST /control/fault?kind=late&target=21003&value=500&times=1
//         The next requests with that opcode, or for that file, fail. late: after `value` milliseconds; cut:
//         ends after `value` bytes; status: answers with HTTP status `value`; opcode: names `value` as its
//         opcode; noopcode; garbage: the opcode is right, the message is not; whole: ignores a range; refuse:
//         the server says no, with `value` as the code of its error; held: the same, as soon as it is ordered
//         to
//     POST /control/answer                 one request that is held gets its answer, or the next such
//     POST /control/push?opcode=23202&times=12&piece=3
//         The body is the message as text: `chatMessage {...}`. Without opcode the body is sent as it is
//     POST /control/disconnect             closes every push connection
//     POST /control/replace                everybody has logged in once more, on another device
//     POST /control/clock?value=1805       it is five past six, today or tomorrow: what that brings is there
//     GET  /control/log                    what has arrived, a line each, and clears it
//     PUT  /files/update.zip
//         Serves the body as /update.zip from now on. An empty one after that brings back what was there
#include <httplib.h>

#include <condition_variable>
#include <iostream>

#include "engine/Clock.h"
#include "engine/Files.h"
#include "sample/server/Game.h"
#include "sample/server/PushServer.h"

namespace {

struct Fault {
    std::string kind;
    std::string target;  // empty: whatever comes next
    long value = 0;
    int times = 1;
};

std::string parameter(const httplib::Request& request, const char* name, const char* fallback = "") {
    return request.has_param(name) ? request.get_param_value(name) : fallback;
}

class StandIn {
public:
    int run(int httpPort, int pushPort);

private:
    void answerGame(const httplib::Request& request, const std::string& body, httplib::Response& response);
    void answerFile(const httplib::Request& request, httplib::Response& response);
    void addOrders();
    Fault takeFault(const std::string& target);
    void send(httplib::Response& response, const std::string& content, const char* type, const Fault& fault);
    void note(const std::string& line);

    const std::string m_folder = SERVER_FOLDER "/";
    // A phone remembers by a player's number what he has been shown: nobody gets one from before a restart.
    Game m_game{m_folder, engine::Clock::seconds()};
    PushServer m_push;
    httplib::Server m_http;
    int m_httpPort = 0;
    int m_pushPort = 0;

    std::mutex m_mutex;  // guards what follows
    std::condition_variable m_answered;
    int m_answers = 0;  // that may be given to what is held
    std::vector<Fault> m_faults;
    std::map<std::string, std::string> m_files;
    std::string m_log;
};

Fault StandIn::takeFault(const std::string& target) {
    std::lock_guard<std::mutex> guard(m_mutex);
    for (auto fault = m_faults.begin(); fault != m_faults.end(); ++fault) {
        if (!fault->target.empty() && fault->target != target) continue;
        Fault taken = *fault;
        if (--fault->times == 0) m_faults.erase(fault);
        return taken;
    }
    return {};
}

void StandIn::note(const std::string& line) {
    std::lock_guard<std::mutex> guard(m_mutex);
    m_log += line + "\n";
}

void StandIn::send(httplib::Response& response, const std::string& content, const char* type,
                   const Fault& fault) {
    if (fault.kind == "status") {
        response.status = fault.value;
        return;
    }
    if (fault.kind != "cut") {
        response.set_content(content, type);
        return;
    }
    // The length promises everything, then the connection ends.
    size_t end = fault.value;
    response.set_content_provider(
        content.size() + 1, type, [content, end](size_t offset, size_t length, httplib::DataSink& sink) {
            if (offset >= end || offset >= content.size()) return false;
            return sink.write(content.data() + offset,
                              std::min({length, end - offset, content.size() - offset}));
        });
}

void StandIn::answerGame(const httplib::Request& request, const std::string& body,
                         httplib::Response& response) {
    std::string opcode = request.get_header_value("opcode");
    std::string session = request.get_header_value("sessionId");
    std::string sequence = request.get_header_value("sequence");
    note(request.path + " " + opcode + " sequence=" + sequence + " session=" + session +
         " role=" + request.get_header_value("roleId"));
    Fault fault = takeFault(opcode);
    if (fault.kind == "late") std::this_thread::sleep_for(std::chrono::milliseconds(fault.value));

    if (fault.kind == "held") {
        std::unique_lock<std::mutex> guard(m_mutex);
        m_answered.wait(guard, [this] { return m_answers > 0; });
        --m_answers;
    }

    Game::Reply reply = fault.kind == "refuse" || fault.kind == "held"
                            ? Game::refuse(std::atoi(opcode.c_str()), int(fault.value))
                            : m_game.answer(std::atoi(opcode.c_str()), session, sequence, body);
    if (fault.kind == "opcode") reply.opcode = fault.value;
    if (fault.kind == "garbage") reply.body = "\xff\xff\xff no message \x01";
    if (fault.kind != "noopcode") response.set_header("opcode", std::to_string(reply.opcode));
    send(response, reply.body, "application/octet-stream", fault);
}

void StandIn::answerFile(const httplib::Request& request, httplib::Response& response) {
    std::string name = request.path.substr(1);
    note("GET " + request.path +
         (request.has_header("Range") ? " " + request.get_header_value("Range") : ""));
    std::optional<std::string> content;
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        if (m_files.count(name)) content = m_files[name];
    }
    for (const std::string& folder : {m_folder + "files/", std::string(UPDATES_FOLDER "/")})
        if (!content && engine::Files::isSafeName(name)) content = engine::Files::get().read(folder + name);
    if (!content) {
        response.status = 404;
        return;
    }
    // Lists of addresses name this server, whose ports differ from run to run.
    for (auto& [mark, port] : {std::pair<std::string, int>{"{http}", m_httpPort}, {"{push}", m_pushPort}}) {
        for (size_t at; name.find(".zip") == name.npos && (at = content->find(mark)) != std::string::npos;)
            content->replace(at, mark.size(), std::to_string(port));
    }
    Fault fault = takeFault(name);
    if (fault.kind == "late") std::this_thread::sleep_for(std::chrono::milliseconds(fault.value));
    if (fault.kind == "whole") const_cast<httplib::Request&>(request).ranges.clear();
    send(response, *content, "application/octet-stream", fault);
}

void StandIn::addOrders() {
    m_http.Post("/control/fault", [this](const httplib::Request& request, httplib::Response&) {
        std::lock_guard<std::mutex> guard(m_mutex);
        m_faults.push_back({parameter(request, "kind"), parameter(request, "target"),
                            std::atol(parameter(request, "value").c_str()),
                            std::atoi(parameter(request, "times", "1").c_str())});
    });
    m_http.Post("/control/answer", [this](const httplib::Request&, httplib::Response&) {
        std::lock_guard<std::mutex> guard(m_mutex);
        ++m_answers;
        m_answered.notify_one();
    });
    m_http.Post("/control/push", [this](const httplib::Request& request, httplib::Response&) {
        unsigned opcode = std::atoi(parameter(request, "opcode").c_str());
        std::string frame =
            opcode ? PushServer::frame(opcode, Game::encode(opcode, request.body)) : request.body;
        std::string bytes;
        for (int i = std::atoi(parameter(request, "times", "1").c_str()); i > 0; --i)
            bytes += frame;
        m_push.send(bytes, std::atoi(parameter(request, "piece").c_str()));
    });
    m_http.Post("/control/disconnect",
                [this](const httplib::Request&, httplib::Response&) { m_push.disconnectAll(); });
    m_http.Post("/control/replace",
                [this](const httplib::Request&, httplib::Response&) { m_game.replaceSessions(); });
    m_http.Post("/control/clock", [](const httplib::Request& request, httplib::Response&) {
        const int time = std::clamp(std::atoi(parameter(request, "value").c_str()), 0, 2359);
        engine::Clock::skipTo(time / 100, time % 100);
    });
    m_http.Get("/control/log", [this](const httplib::Request&, httplib::Response& response) {
        std::lock_guard<std::mutex> guard(m_mutex);
        response.set_content(m_log, "text/plain");
        m_log.clear();
    });
    m_http.Put("/files/(.+)", [this](const httplib::Request& request, httplib::Response&) {
        std::lock_guard<std::mutex> guard(m_mutex);
        if (request.body.empty() && m_files.count(request.matches[1]))
            m_files.erase(request.matches[1]);
        else
            m_files[request.matches[1]] = request.body;
    });
}

int StandIn::run(int httpPort, int pushPort) {
    engine::Files::get().alsoReadFrom(UPDATES_FOLDER);
    m_pushPort = m_push.listen(pushPort);
    m_httpPort = httpPort;
    if (httpPort == 0) {
        m_httpPort = m_http.bind_to_any_port("127.0.0.1");
    } else if (!m_http.bind_to_port("127.0.0.1", httpPort)) {
        m_httpPort = 0;
    }
    if (m_httpPort <= 0 || m_pushPort == 0) {
        std::cerr << "standin: a port is taken\n";
        return 1;
    }
    m_http.new_task_queue = [] { return new httplib::ThreadPool(32); };  // late answers hold a thread each
    addOrders();
    // The client calls its messages a form. Read by hand they are not taken for one, nor held to a form's
    // size.
    auto game = [this](const httplib::Request& request, httplib::Response& response,
                       const httplib::ContentReader& readContent) {
        std::string body;
        readContent([&](const char* bytes, size_t count) {
            body.append(bytes, count);
            return true;
        });
        answerGame(request, body, response);
    };
    m_http.Post("/ql_login_server/r", game);
    m_http.Post("/ql_game_server/r", game);
    m_http.Get("/.+", [this](const httplib::Request& request, httplib::Response& response) {
        answerFile(request, response);
    });
    std::thread([this] {
        m_push.run([this](int connection, unsigned opcode, const std::string& body) {
            note("push " + std::to_string(opcode) + " " + Game::describe(opcode, body));
            const Game::Spoken spoken = m_game.hear(connection, opcode, body);
            if (!spoken.body.empty()) m_push.send(PushServer::frame(23202, spoken.body), 0, spoken.listeners);
        });
    }).detach();
    std::cout << "http=" << m_httpPort << " push=" << m_pushPort << std::endl;
    return m_http.listen_after_bind() ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) {
    static StandIn server;  // outlives the push thread
    return server.run(count > 1 ? std::atoi(arguments[1]) : 0, count > 2 ? std::atoi(arguments[2]) : 0);
}
