#include <fcntl.h>
#include <unistd.h>

// Lets test programs skip waiting for the disk, which took a third of the time of tests that buy and restart. Files
// written by a killed process still exist; only a power failure could lose them, and no test causes one.

extern "C" int fsync(int file) {
    return fcntl(file, F_GETFD) < 0 ? -1 : 0;
}

extern "C" int fdatasync(int file) {
    return fsync(file);
}
