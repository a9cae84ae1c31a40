#pragma once

#include <sys/select.h>
#include <sys/socket.h>

namespace vestra_win {

class WinNet {
public:
    static bool init_network() { return true; }  // nothing to prepare on this platform
    static void destroy_network() {}
};

// The system's sockets with this program's answers. -1 means no socket. Callable from any thread.
class Socket {
public:
    static constexpr int kClosed = -2;

    static int create_tcp_socket();
    static void close_socket(int socket);

    static int connect(int socket, const sockaddr* address, socklen_t length);

    // The number of bytes moved; 0 when nothing can be moved just now; below 0 when the connection is over:
    // kClosed after the peer's orderly close, -1 after an error. A peer that has gone raises no signal.
    static int recv(int socket, char* buffer, int size, int flags);
    static int send(int socket, const char* bytes, int length, int flags);

    // Waits until the socket can be read (or written): 1 when it can or is broken, 0 on time-out, -1 on
    // error.
    static int wait_socket(int socket, bool forWriting, int milliseconds);

    static int set_socket_unblock(int socket);
    static int set_socket_reuse(int socket);

    // Agreed with callers elsewhere
    static int create_udp_socket();
    static int bind(int socket, const sockaddr* address, socklen_t length);
    static int listen(int socket);
    static int accept(int socket);
    static int set_socket_block(int socket);
    static bool set_socket_nodelay(int socket);
    // Cannot hold descriptors from FD_SETSIZE on, which a busy program has: wait_socket can.
    static int select(int count, fd_set* read, fd_set* write, fd_set* error, timeval* timeout);
    // As recv and send, for datagrams, where 0 may also be an empty one.
    static int recvfrom(int socket, char* buffer, int size, sockaddr* address, socklen_t* length);
    static int sendto(int socket, const char* bytes, int size, const sockaddr* address, socklen_t length);

    static int set_socket_send_buffer_size(int socket, int bytes);
    static int set_socket_recv_buffer_size(int socket, int bytes);
    static int get_socket_send_buffer_size(int socket);
    static int get_socket_recv_buffer_size(int socket);

    // In milliseconds; 0 waits without limit.
    static int set_socket_send_timeout_value(int socket, int milliseconds);
    static int set_socket_recv_timeout_value(int socket, int milliseconds);
    static int get_socket_send_timeout_value(int socket);
    static int get_socket_recv_timeout_value(int socket);
};

}  // namespace vestra_win
