/*
 * Runs the courier program and trades parcels with it over a pair of sockets. The first order
 * starts the process, and later ones use it again. When an answer fails to come, the process is
 * killed, but its pid is kept until the system reports its end; only then, and after a rest, does
 * another start. `leave` ends the wait as well, but lets the process live.
 */
#include "services/cloud/courier.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

using Clock = std::chrono::steady_clock;

Courier::Courier(std::string folder, double secondsForEachFile)
    : folder(std::move(folder)), secondsForEachFile(secondsForEachFile) {}

/// An idle courier is gone within a millisecond. Nothing waits for another.
Courier::~Courier() {
    if (socket >= 0) close(socket);
    // `working` is still true if `leave` cut a wait short. That courier may be busy for long, so
    // nobody waits for it here.
    for (int waited = 0; !hasGone() && !working && waited < 100; ++waited)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

std::optional<Parcel> Courier::ask(Parcel order, size_t files) {
    // Held until the answer is in, so that no other order can take it.
    std::lock_guard mine(turn);
    // Three files at 10 seconds each get 30 seconds together.
    const double seconds = secondsForEachFile * double(files);
    order.insert(order.begin(), std::to_string(seconds));
    if (left || !isThere()) return {};

    working = true;
    std::optional<Parcel> answer;
    if (sendParcel(socket, order) && answers(seconds)) answer = receiveParcel(socket);
    // Stands before `giveUp`, which would kill the courier in the midst of its last order.
    if (left) return {};
    working = false;
    if (!answer) giveUp();
    return answer;
}

bool Courier::isThere() { return socket >= 0 || (Clock::now() >= restsUntil && hasGone() && start()); }

/// No file of the game goes along: a courier that is stuck would keep the lock on the save, and no other launch could
/// play. It has a session of its own, so that what ends the game in its terminal does not cut the last push short.
bool Courier::start() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return false;

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // The copy on standard input stays open in the new program, while the original closes as it
    // starts.
    posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);

    posix_spawnattr_t manners;
    posix_spawnattr_init(&manners);
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    // A program inherits blocked and ignored signals. With these two settings the courier starts
    // with none of the game's.
    posix_spawnattr_setsigmask(&manners, &none);
    posix_spawnattr_setsigdefault(&manners, &all);
    posix_spawnattr_setflags(&manners, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);

    std::string program = programFolder() + "/courier", where = folder;
    char* arguments[] = {program.data(), where.data(), nullptr};
    pid_t child = 0;
    int problem = posix_spawn(&child, program.c_str(), &files, &manners, arguments, environ);
    posix_spawnattr_destroy(&manners);
    posix_spawn_file_actions_destroy(&files);
    // If the game kept this end open, too, it would not notice that the courier has died.
    close(ends[1]);
    if (problem != 0) {
        close(ends[0]);
        logs::warning(program + ", which reads the cloud folder, does not start: " + std::strerror(problem));
        return false;
    }
    pid = child;
    socket = ends[0];
    return true;
}

bool Courier::answers(double seconds) const {
    constexpr int millisecondsBetweenLooks = 50;
    pollfd answer{socket, POLLIN, 0};
    // Waits in short looks, so `leave` is noticed within about 50 milliseconds. A courier that
    // hangs up ends the wait, too.
    for (auto end = Clock::now() + std::chrono::duration<double>(seconds); !left && Clock::now() < end;)
        if (poll(&answer, 1, millisecondsBetweenLooks) > 0) return true;
    return false;
}

bool Courier::hasGone() {
    // 0 means that it still runs, even if it has been killed. Until it is gone, no other may
    // start.
    if (pid != 0 && waitpid(pid, nullptr, WNOHANG) == 0) return false;
    pid = 0;
    return true;
}

void Courier::giveUp() {
    close(std::exchange(socket, -1));
    kill(pid, SIGKILL);
    restsUntil = Clock::now() + std::chrono::milliseconds(int(secondsForEachFile * 1000));
}
