#include <fcntl.h>
#include <unistd.h>

// Test programs don't wait for the disk, which took a third of the time of those that buy and restart. No test can make
// the machine lose power, and what a killed process has written is there all the same.

extern "C" int fsync(int file) {
    return fcntl(file, F_GETFD) < 0 ? -1 : 0;
}

extern "C" int fdatasync(int file) {
    return fsync(file);
}
