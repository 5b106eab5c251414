/*
 * Copying a picture without a display must throw before the callback runs, which aborts.
 */
#include "engine/input/X11Clipboard.h"

#include <cstdlib>

#include <gtest/gtest.h>

TEST(X11Clipboard, ReportsAMissingDisplayBeforeItMakesThePicture) {
    ::unsetenv("DISPLAY");
    EXPECT_THROW(Engine::CopyPicture([]() -> std::string { std::abort(); }), std::runtime_error);
}
