/*
 * Checks sockets over the machine's own loopback, and threads and events with one small worker. A
 * socket pair is built within a single thread and then set not to wait, so results such as
 * "nothing yet", "closed" and "full" can be told apart. The worker is held back by an event until
 * the test lets it go, which makes the order of steps certain. Waits have time limits, so a fault
 * shows as a failed check.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>

#include "base/Socket.h"
#include "base/Thread.h"

using namespace vestra_win;

namespace {

// Two connected sockets of this machine; neither waits.
struct SocketPair {
    int server = -1;
    int client = -1;

    SocketPair() {
        int listener = Socket::create_tcp_socket();
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        auto* any = reinterpret_cast<sockaddr*>(&address);
        socklen_t length = sizeof address;
        Socket::set_socket_reuse(listener);
        Socket::bind(listener, any, length);
        Socket::listen(listener);
        // The port was left at 0, so the system picked a free one at bind. It has to be asked for
        // before the client can connect.
        getsockname(listener, any, &length);
        client = Socket::create_tcp_socket();
        // The listening socket completes the connection in its queue, so connect returns before
        // accept is called and no second thread is needed.
        Socket::connect(client, any, length);
        server = Socket::accept(listener);
        Socket::close_socket(listener);
        // Only now, since connect and accept above rely on waiting until they are done.
        Socket::set_socket_unblock(client);
        Socket::set_socket_unblock(server);
    }
    ~SocketPair() {
        Socket::close_socket(server);
        Socket::close_socket(client);
    }
};

struct Worker : IThread {
    Event start;
    std::atomic<int> runs{0};
    bool leavesEarly = false;

    void run() override {
        // Keeps the thread in run() until post_close_message(), or for five seconds at most.
        start.wait_for_event_signal(5000);
        ++runs;
        // The thread gives up its own handle here, and wait_thread_close() from outside must still
        // work afterwards.
        if (leavesEarly) close_thread_handle();
    }
    void post_close_message() override { start.set_event_signal(); }
};

}  // namespace

// The push channel must know a quiet moment from a server that has gone.
TEST(Socket, TellsNothingYetFromClosed) {
    SocketPair pair;
    ASSERT_GE(pair.server, 0);
    char buffer[16] = "";
    // 0 means that nothing has arrived, unlike the plain system call, where it means the end. The
    // end is reported as kClosed.
    EXPECT_EQ(Socket::recv(pair.client, buffer, sizeof buffer, 0), 0);
    EXPECT_EQ(Socket::wait_socket(pair.client, false, 0), 0);

    EXPECT_EQ(Socket::send(pair.server, "ping", 4, 0), 4);
    EXPECT_EQ(Socket::wait_socket(pair.client, false, 5000), 1);
    EXPECT_EQ(Socket::recv(pair.client, buffer, sizeof buffer, 0), 4);
    EXPECT_STREQ(buffer, "ping");

    Socket::close_socket(pair.server);
    // The destructor closes what stands here, and the old number may by then belong to another
    // socket.
    pair.server = -1;
    // The end of the connection also counts as something to read.
    EXPECT_EQ(Socket::wait_socket(pair.client, false, 5000), 1);
    EXPECT_EQ(Socket::recv(pair.client, buffer, sizeof buffer, 0), Socket::kClosed);

    // The second send meets a peer that has refused the first: an error, not the end of the program.
    Socket::send(pair.client, "late", 4, 0);
    Socket::wait_socket(pair.client, false, 5000);
    EXPECT_LT(Socket::send(pair.client, "late", 4, 0), 0);
}

TEST(Socket, AFullChannelTakesNothing) {
    SocketPair pair;
    std::string bytes(1 << 20, 'x');
    // Starts above 0 to enter the loop. The server side never reads, so the buffers fill up after
    // some full or partial sends, and then 0 is returned.
    int sent = 1;
    for (int i = 0; i < 1000 && sent > 0; ++i)
        sent = Socket::send(pair.client, bytes.data(), bytes.size(), 0);
    EXPECT_EQ(sent, 0);
}

TEST(Socket, Options) {
    int socket = Socket::create_tcp_socket();
    EXPECT_TRUE(Socket::set_socket_nodelay(socket));
    EXPECT_EQ(Socket::set_socket_recv_timeout_value(socket, 1500), 0);
    EXPECT_EQ(Socket::get_socket_recv_timeout_value(socket), 1500);
    EXPECT_EQ(Socket::set_socket_send_buffer_size(socket, 65536), 0);
    // The system may grant more than was asked; Linux doubles the value.
    EXPECT_GE(Socket::get_socket_send_buffer_size(socket), 65536);
    Socket::close_socket(socket);
    EXPECT_FALSE(Socket::set_socket_nodelay(socket));
    EXPECT_EQ(Socket::get_socket_recv_buffer_size(-1), 0);
}

TEST(Thread, RunsOnceAtATime) {
    Worker worker;
    EXPECT_TRUE(worker.create_thread());
    EXPECT_FALSE(worker.create_thread());  // still at work
    worker.post_close_message();
    worker.wait_thread_close();
    EXPECT_EQ(worker.runs, 1);

    worker.leavesEarly = true;
    // The event stays set until one wait takes it, so the thread started afterwards does not
    // block.
    worker.post_close_message();  // before anybody waits: kept
    EXPECT_TRUE(worker.create_thread());
    worker.wait_thread_close();
    EXPECT_EQ(worker.runs, 2);
}

TEST(Event, TimesOut) {
    Event event;
    EXPECT_FALSE(event.wait_for_event_signal(1));
    event.set_event_signal();
    EXPECT_TRUE(event.wait_for_event_signal(1));
    // The successful wait used the signal up.
    EXPECT_FALSE(event.wait_for_event_signal(1));
}
