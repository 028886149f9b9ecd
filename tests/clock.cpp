#include <cstdlib>
#include <ctime>
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

// Stands before the machine's clock, in every test program and what it starts: once CLOCK_FROM holds a time, the clock goes on from
// there, and so slowly that a test sees one second. See support/same_day.h.

namespace {
struct Clock {
    timespec began{};
    long from = 0;
};
Clock set() {
    Clock clock;
    if (const char* from = std::getenv("CLOCK_FROM")) clock.from = std::atol(from);
    syscall(SYS_clock_gettime, CLOCK_REALTIME, &clock.began);
    return clock;
}
Clock current = set();
} // namespace

extern "C" {
void BeginClock() { current = set(); }

int clock_gettime(clockid_t kind, timespec* time) noexcept {
    const long fault = syscall(SYS_clock_gettime, kind, time);
    if (fault == 0 && current.from != 0 && (kind == CLOCK_REALTIME || kind == CLOCK_REALTIME_COARSE)) {
        const long passed = (time->tv_sec - current.began.tv_sec) * 1'000'000'000 + time->tv_nsec - current.began.tv_nsec;
        *time = {current.from + passed / 1'000'000'000'000, passed / 1000 % 1'000'000'000};
    }
    return int(fault);
}
int gettimeofday(timeval* time, void*) noexcept {
    timespec now{};
    const int fault = clock_gettime(CLOCK_REALTIME, &now);
    *time = {now.tv_sec, now.tv_nsec / 1000};
    return fault;
}
time_t time(time_t* also) noexcept {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    if (also) *also = now.tv_sec;
    return now.tv_sec;
}
}
