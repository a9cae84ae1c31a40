#include "base/Socket.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <unistd.h>

#include <cerrno>

namespace vestra_win {

namespace {

int createSocket(int type) {
    return ::socket(AF_INET, type | SOCK_CLOEXEC, 0);
}

// What a moving call of the system answered, in this program's terms.
int outcome(ssize_t count) {
    if (count >= 0) return int(count);
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR ? 0 : -1;
}

int setBlocking(int socket, bool blocking) {
    int flags = ::fcntl(socket, F_GETFL, 0);
    if (flags < 0) return -1;
    return ::fcntl(socket, F_SETFL, blocking ? flags & ~O_NONBLOCK : flags | O_NONBLOCK);
}

int setOption(int socket, int option, int value) {
    return ::setsockopt(socket, SOL_SOCKET, option, &value, sizeof value);
}

int getOption(int socket, int option) {
    int value = 0;
    socklen_t length = sizeof value;
    return ::getsockopt(socket, SOL_SOCKET, option, &value, &length) == 0 ? value : 0;
}

int setTimeout(int socket, int option, int milliseconds) {
    timeval value{milliseconds / 1000, milliseconds % 1000 * 1000};
    return ::setsockopt(socket, SOL_SOCKET, option, &value, sizeof value);
}

int getTimeout(int socket, int option) {
    timeval value{};
    socklen_t length = sizeof value;
    if (::getsockopt(socket, SOL_SOCKET, option, &value, &length) != 0) return 0;
    return int(value.tv_sec * 1000 + value.tv_usec / 1000);
}

}  // namespace

int Socket::create_tcp_socket() {
    return createSocket(SOCK_STREAM);
}
int Socket::create_udp_socket() {
    return createSocket(SOCK_DGRAM);
}

void Socket::close_socket(int socket) {
    if (socket >= 0) ::close(socket);
}

int Socket::connect(int socket, const sockaddr* address, socklen_t length) {
    return ::connect(socket, address, length);
}

int Socket::bind(int socket, const sockaddr* address, socklen_t length) {
    return ::bind(socket, address, length);
}
int Socket::listen(int socket) {
    return ::listen(socket, 1);
}
int Socket::accept(int socket) {
    return ::accept4(socket, nullptr, nullptr, SOCK_CLOEXEC);
}

int Socket::recv(int socket, char* buffer, int size, int flags) {
    if (size <= 0) return 0;
    ssize_t count = ::recv(socket, buffer, size, flags);
    return count == 0 ? kClosed : outcome(count);
}

int Socket::send(int socket, const char* bytes, int length, int flags) {
    if (length <= 0) return 0;
    return outcome(::send(socket, bytes, length, flags | MSG_NOSIGNAL));
}

int Socket::recvfrom(int socket, char* buffer, int size, sockaddr* address, socklen_t* length) {
    return outcome(::recvfrom(socket, buffer, size, 0, address, length));
}

int Socket::sendto(int socket, const char* bytes, int size, const sockaddr* address, socklen_t length) {
    return outcome(::sendto(socket, bytes, size, MSG_NOSIGNAL, address, length));
}

int Socket::select(int count, fd_set* read, fd_set* write, fd_set* error, timeval* timeout) {
    return ::select(count, read, write, error, timeout);
}

int Socket::wait_socket(int socket, bool forWriting, int milliseconds) {
    pollfd entry{socket, short(forWriting ? POLLOUT : POLLIN), 0};
    int count = ::poll(&entry, 1, milliseconds);
    if (count < 0) return errno == EINTR ? 0 : -1;
    if (count == 0) return 0;
    return entry.revents & POLLNVAL ? -1 : 1;
}

int Socket::set_socket_unblock(int socket) {
    return setBlocking(socket, false);
}
int Socket::set_socket_block(int socket) {
    return setBlocking(socket, true);
}

bool Socket::set_socket_nodelay(int socket) {
    int on = 1;
    return ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on) == 0;
}

int Socket::set_socket_reuse(int socket) {
    return setOption(socket, SO_REUSEADDR, 1);
}
int Socket::set_socket_send_buffer_size(int socket, int bytes) {
    return setOption(socket, SO_SNDBUF, bytes);
}
int Socket::set_socket_recv_buffer_size(int socket, int bytes) {
    return setOption(socket, SO_RCVBUF, bytes);
}
int Socket::get_socket_send_buffer_size(int socket) {
    return getOption(socket, SO_SNDBUF);
}
int Socket::get_socket_recv_buffer_size(int socket) {
    return getOption(socket, SO_RCVBUF);
}

int Socket::set_socket_send_timeout_value(int socket, int milliseconds) {
    return setTimeout(socket, SO_SNDTIMEO, milliseconds);
}

int Socket::set_socket_recv_timeout_value(int socket, int milliseconds) {
    return setTimeout(socket, SO_RCVTIMEO, milliseconds);
}

int Socket::get_socket_send_timeout_value(int socket) {
    return getTimeout(socket, SO_SNDTIMEO);
}
int Socket::get_socket_recv_timeout_value(int socket) {
    return getTimeout(socket, SO_RCVTIMEO);
}

}  // namespace vestra_win
