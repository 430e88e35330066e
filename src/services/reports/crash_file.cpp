// When a handler runs, the heap may be broken and any lock held. So all is prepared before, and it calls only what is
// safe in a signal.
#include "services/reports/crash_file.h"
#include <atomic>
#include <climits>
#include <csignal>
#include <cstring>
#include <exception>
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>
#include <utility>

namespace {
struct FatalSignal {
    int number;
    const char* name;
    // The action in force before `writeCrashesTo` put `onSignal` in its place; `onSignal` restores
    // it.
    struct sigaction before{};
} fatalSignals[] = {{SIGSEGV, "SIGSEGV"}, {SIGBUS, "SIGBUS"},   {SIGFPE, "SIGFPE"},
                    {SIGILL, "SIGILL"},   {SIGABRT, "SIGABRT"}, {SIGTRAP, "SIGTRAP"}};

char reportPath[PATH_MAX], versionText[128];
char spareStack[64 << 10];  // the usual one may be what has run out
std::atomic_flag reported;
std::terminate_handler terminateBefore;

void writeReport(const char* reason, const char* detail = "") {
    // The first report wins. After an uncaught exception the process usually aborts, and the
    // SIGABRT that follows finds the flag set, so it cannot replace the exception's text with a
    // bare signal name.
    if (reported.test_and_set()) return;
    unlink(reportPath);
    // With the old file unlinked, O_EXCL creates a new one or fails, so a report never mixes with
    // the remains of a longer one.
    int file = open(reportPath, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644);
    if (file < 0) return;
    for (const char* text :
         {"version: ", static_cast<const char*>(versionText), "\nreason: ", reason, detail, "\nstack:\n"})
        if (write(file, text, std::strlen(text)) < 0) break;
    void* calls[64];
    backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), file);
    close(file);
}

void onSignal(int number) {
    for (FatalSignal& fatal : fatalSignals) {
        if (fatal.number != number) continue;
        writeReport(fatal.name);
        sigaction(number, &fatal.before, nullptr);
    }
    // The signal is blocked while its own handler runs, so this one stays pending until `onSignal`
    // returns. Then the restored action receives it, which is why the restoring has to come first.
    raise(number);
}

void onTerminate() {
    try {
        // Rethrowing is the way to reach the exception's text. If terminate was called without an
        // exception, nothing is written here, and an abort that follows is reported as SIGABRT.
        if (auto thrown = std::current_exception()) std::rethrow_exception(thrown);
    } catch (const std::exception& error) {
        writeReport("uncaught exception: ", error.what());
    } catch (...) {
        writeReport("uncaught exception");
    }
    terminateBefore();
}
}

void writeCrashesTo(const std::string& path, const std::string& version) {
    // Too long a path is refused whole, because a shortened one would name another file. The
    // version is merely cut, to 127 bytes.
    if (path.size() >= sizeof reportPath) return;
    reportPath[path.copy(reportPath, sizeof reportPath - 1)] = 0;
    versionText[version.copy(versionText, sizeof versionText - 1)] = 0;
    // A later call changes just path and version. Installing twice would store `onSignal` itself
    // in `before`, and the signal raised again would come back to it without end.
    if (terminateBefore) return;

    void* call;
    backtrace(&call, 1);  // its first use loads a library
    stack_t stack{.ss_sp = spareStack, .ss_size = sizeof spareStack};
    sigaltstack(&stack, nullptr);
    struct sigaction action{};
    action.sa_handler = onSignal;
    action.sa_flags = SA_ONSTACK;
    for (FatalSignal& fatal : fatalSignals) sigaction(fatal.number, &action, &fatal.before);
    terminateBefore = std::set_terminate(onTerminate);
}
