#pragma once

#include <cstdlib>
#include <string>

#include "engine/world/World.h"

/// Runs a Bash script in an empty folder and returns its exit code. Its function "start" starts a program in the
/// background, by the command in $with if there is one, and waits until its log contains the given text. Programs that
/// still run at the end of the script are ended.
inline int RunScript(const std::string& script) {
    const Engine::World world;
    const std::string start = R"(
        trap 'kill $(jobs -p) 2>/dev/null; wait' EXIT
        start() { $with "${@:2}" >log 2>&1 & until grep -q "$1" log; do kill -0 $! || exit 99; sleep 0.1; done; }
    )";
    const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    setenv("FOLDER", world.Options().data.c_str(), true);
    setenv("PROGRAMS", programs.c_str(), true);
    setenv("SCRIPT", (start + script).c_str(), true);
    const int status =
        std::system(R"(cd "$FOLDER" && XDG_DATA_HOME=$PWD PORT=0 PATH=$PROGRAMS:$PATH timeout 120 bash -c "$SCRIPT")");
    return WEXITSTATUS(status);
}
