/*
 * Runs the server as a child process and talks to it over HTTP on the local machine. start()
 * forks, then waits until the program has printed the ports it listens on; the other calls build
 * their addresses from these. A failed transfer is reported on stderr, and the caller gets
 * whatever text had arrived.
 */
#include "sample/play/ServerProcess.h"

#include <curl/curl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <sstream>

namespace {

// curl takes any other number than that of the bytes it handed over as an error and ends the
// transfer.
size_t append(char* bytes, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(bytes, size * count);
    return size * count;
}

std::string talk(const std::string& url, const char* method, const std::string& body) {
    std::string answer;
    CURL* easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &append);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &answer);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    if (std::string(method) != "GET") {
        // curl doesn't copy the body, which therefore has to live until the transfer is over. The
        // size is given apart, so zero bytes may stand in it.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, body.data());
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, long(body.size()));
        // The fields alone would make it a POST; this puts the wanted word, such as PUT, in its
        // place.
        curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method);
    }
    curl_slist* headers = curl_slist_append(nullptr, "Content-Type: application/octet-stream");
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
    CURLcode code = curl_easy_perform(easy);
    curl_slist_free_all(headers);
    curl_easy_cleanup(easy);
    if (code != CURLE_OK) std::fprintf(stderr, "%s: %s\n", url.c_str(), curl_easy_strerror(code));
    return answer;
}

}  // namespace

ServerProcess::ServerProcess(const std::string& program) : m_program(program) {
    start();
}

void ServerProcess::start(int httpPort, int pushPort) {
    // Made before the fork, so that the child has little to do but system calls until the program
    // takes over.
    const std::string ports[] = {std::to_string(httpPort), std::to_string(pushPort)};
    int output[2];
    if (pipe(output) != 0) std::abort();
    m_process = fork();
    if (m_process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // also when the test crashes
        dup2(output[1], STDOUT_FILENO);
        close(output[0]);
        close(output[1]);
        execl(m_program.c_str(), m_program.c_str(), ports[0].c_str(), ports[1].c_str(), nullptr);
        // Reached only when execl() fails. Unlike exit(), it doesn't flush the buffers copied from
        // the parent or run its exit handlers.
        _exit(127);
    }
    // While the parent held this end open, reading would never meet the end of the output if the
    // child died early.
    close(output[1]);
    std::FILE* lines = fdopen(output[0], "r");
    if (std::fscanf(lines, "http=%d push=%d", &m_httpPort, &m_pushPort) != 2) {
        std::fprintf(stderr, "%s does not start\n", m_program.c_str());
        std::abort();
    }
    std::fclose(lines);
}

void ServerProcess::stop() {
    // A second stop() must not get further: kill() with -1 would reach every process it may
    // signal.
    if (m_process < 0) return;
    kill(m_process, SIGKILL);
    // Waits until the process is really gone and leaves no zombie behind.
    waitpid(m_process, nullptr, 0);
    m_process = -1;
}

std::string ServerProcess::url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(m_httpPort) + path;
}

void ServerProcess::order(const std::string& order, const std::string& body) {
    talk(url("/control/" + order), "POST", body);
}

void ServerProcess::serve(const std::string& name, const std::string& content) {
    talk(url("/files/" + name), "PUT", content);
}

std::vector<std::string> ServerProcess::log() {
    std::istringstream text(talk(url("/control/log"), "GET", ""));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);)
        lines.push_back(line);
    return lines;
}
