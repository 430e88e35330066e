// Reads and writes in the folder that machines share, for the game that has sent it: see services/cloud/courier.h.
#include "services/cloud/shared_folder.h"
#include <cstdio>
#include <cstdlib>
#include <sys/time.h>
#include <unistd.h>

/// An order that takes longer has been given up by the game, and must not be carried out later over what another
/// machine has written meanwhile: the alarm ends the process, even if the game has gone and nobody else does.
static void allow(double seconds) {
    itimerval alarm{};
    alarm.it_value = {time_t(seconds), suseconds_t((seconds - double(time_t(seconds))) * 1e6)};
    setitimer(ITIMER_REAL, &alarm, nullptr);
}

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("The game starts this program by itself.\n", stderr);
        return 2;
    }
    if (chdir("/") != 0) return 1;  // else it could hold a disk that is to be taken out
    const SharedFolder folder{arguments[1]};
    while (auto order = receiveParcel(STDIN_FILENO)) {
        allow(std::atof(order->front().c_str()));
        order->erase(order->begin());
        Parcel answer = folder.answer(*order);
        allow(0);
        if (!sendParcel(STDIN_FILENO, answer)) break;
    }
    return 0;
}
