#pragma once
#include <csignal>
#include <sys/resource.h>

/// While it lives, no file takes any more data, as on a full disk. Files that are shorter than
/// `room` grow until then.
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
