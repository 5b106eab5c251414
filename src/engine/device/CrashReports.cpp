#include "engine/device/CrashReports.h"

#include <csignal>
#include <cstdlib>
#include <cstring>
#include <exception>

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include "engine/base/Time.h"
#include "engine/base/TypeName.h"

// Signals concern the whole process, so all of this is static. A signal handler must not allocate memory or wait for a
// lock, so everything that it needs is prepared in fixed buffers.
namespace Engine {
namespace {

template <size_t Size>
struct FixedText {
    char text[Size] = {};

    void Set(std::string_view value) {
        size_t length = std::min(value.size(), Size - 1);
        std::memcpy(text, value.data(), length);
        text[length] = 0;
    }
};
FixedText<1024> file, reason;
FixedText<128> user;

constexpr int Signals[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};

void Write(int report, const char* text) {
    (void)!::write(report, text, std::strlen(text));
}

void Report(int signal) {
    std::signal(signal, SIG_DFL);
    int report = ::open(file.text, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (report >= 0) {
        Write(report, sigdescr_np(signal));
        Write(report, "\n");
        Write(report, reason.text);
        Write(report, "\nUser: ");
        Write(report, user.text);
        Write(report, "\n\n");
        void* calls[64];
        backtrace_symbols_fd(calls, backtrace(calls, 64), report);
        ::close(report);
    }
    ::raise(signal);
}

[[noreturn]] void Terminate() {
    if (std::current_exception()) reason.Set(CurrentExceptionText());
    std::abort();
}

}  // namespace

void WriteCrashReports(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    std::string time = DateTime::SystemNow().ToString("yyyy-MM-dd HH.mm.ss");
    file.Set((folder / (time + " " + std::to_string(::getpid()) + ".txt")).string());

    void* first[1];
    backtrace(first, 1);  // loads the library that backtrace needs, which a signal handler couldn't do
    if (::gettid() == ::getpid()) {
        static char stack[64 * 1024];  // used if the main thread's own stack overflows
        stack_t alternative{.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof stack};
        ::sigaltstack(&alternative, nullptr);
    }
    struct sigaction action{};
    action.sa_handler = Report;
    action.sa_flags = SA_ONSTACK | SA_NODEFER;
    for (int signal : Signals) ::sigaction(signal, &action, nullptr);
    std::set_terminate(Terminate);
}

void SetCrashReportUser(std::string_view id) {
    user.Set(id);
}

}  // namespace Engine
