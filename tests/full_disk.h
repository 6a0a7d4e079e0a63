#pragma once
#include <csignal>
#include <sys/resource.h>

/// Simulates a full disk: while it exists, writes fail for files that would grow beyond `room`
/// bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t room = 0) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit nothing{room, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &nothing);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }
    Q_DISABLE_COPY(FullDisk)

private:
    rlimit before_;
};
