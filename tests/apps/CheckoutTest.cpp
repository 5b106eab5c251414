/*
 * Tests the project's shell scripts for playing, building and installing by running them on a copy
 * in a temporary folder. Programs that would compile, open a terminal, install packages or change
 * the system are replaced by tiny scripts, whose output shows what was called. Each test is a
 * piece of Bash added to a common beginning that defines replace and expect, and it passes if the
 * whole script exits with 0.
 */
#include <gmock/gmock.h>

#include "apps/RunScript.h"
#include "engine/world/ProgramFolders.h"

namespace {

/// Runs a script on a copy of the project's scripts in the folder "game". Programs in the folder "programs" replace
/// those of the system.
int RunInCheckout(const std::string& script) {
    // The script is a raw string, so the project's folder reaches it through the environment.
    setenv("CHECKOUT", Engine::FindContentFolder().parent_path().c_str(), true);
    // PATH begins with the folder "programs", so a replacement is found before the real program.
    // expect runs a command and compares its output, errors included, with a pattern: the unquoted
    // $1 lets * match anything. A mismatch is printed and remembered in result, but the script
    // goes on, so one run shows all mismatches.
    return RunScript(R"(
        unset DISPLAY WAYLAND_DISPLAY
        mkdir -p programs game/build/play/bin
        cp -r "$CHECKOUT"/{play,tools} game
        chmod -R a+rX game
        PATH=$PWD/programs:$PATH
        replace() { printf '#!/bin/sh\n%s\n' "$2" >"$1" && chmod 755 "$1"; }
        replace game/build/play/bin/stratolance 'echo plays'
        result=0
        expect() {
            output=$("${@:2}" 2>&1)
            [[ $output == $1 ]] && return
            echo "Expected $1, not $output"
            result=1
        }
    )" + script + "\nexit $result");
}

}  // namespace

/// The built game is replaced by a script that prints the folder.
TEST(Checkout, LooksForDataInThePlayersFolderUnlessEarlierVersionsCreatedItHere) {
    // A relative folder is meant from where the player stands, unless the game's folder already
    // has one of that name, as with "made". An absolute path stays as it is. For ".", an auth.json
    // in the game's folder decides that the data is there. An empty name is passed on as empty.
    EXPECT_EQ(RunInCheckout(R"(
        mkdir -p player game/made
        replace game/tools/build
        replace game/build/play/bin/stratolance '[ -z "$3" ] || realpath -m "$3"'
        cd player
        check() { expect "$2" ../game/play --headless --data "$1"; }
        check new "$FOLDER/player/new"
        check 'her new one' "$FOLDER/player/her new one"
        check made "$FOLDER/game/made"
        check "$FOLDER/made" "$FOLDER/made"
        check . "$FOLDER/player"
        touch ../game/auth.json
        check . "$FOLDER/game"
        check '' ''
    )"),
              0);
}

TEST(Checkout, CanBePlayedByOthersUnlessItIsRoots) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can start programs as somebody else";
    // User 1235 neither owns the game nor shares a group with its owner, 1234. The folder itself
    // has to be opened to others first. If root owns the game, the script must answer with a chown
    // command instead of playing.
    EXPECT_EQ(RunInCheckout(R"(
        chmod 755 .
        chown -R 1234 game
        expect plays setpriv --reuid 1235 --clear-groups game/play
        chown -R root game
        expect '*chown -R *' setpriv --reuid 1235 --clear-groups game/play
    )"),
              0);
}

TEST(Checkout, IsBuiltFromTheMenuIfTheGameIsGoneOrLacksLibraries) {
    // The false ldd reports the library as found or missing, depending on the variable. A build
    // from the menu would open a terminal, which here only prints "builds".
    EXPECT_EQ(RunInCheckout(R"(
        replace programs/x-terminal-emulator 'echo builds'
        replace programs/ldd 'echo "libfmt.so.9 => $library"'
        library=/usr/lib/libfmt.so.9 expect plays game/tools/start-from-menu
        library='not found' expect builds game/tools/start-from-menu
        rm -r game/build
        expect builds game/tools/start-from-menu
    )"),
              0);
}

TEST(Checkout, IsBuiltOnlyOnceForTheMenuIfItBelongsToSomebodyElse) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can give files to somebody else";
    // The file HEAD gets a made-up commit of 40 digits. Once play has built this commit, the menu
    // must start the game straight away; opening the terminal again would print "builds".
    EXPECT_EQ(RunInCheckout(R"(
        for program in game/tools/install-packages programs/{cmake,ninja}; do replace $program; done
        replace programs/setsid 'rm build/play/unsaved-*'  # everything is on the disk
        replace programs/x-terminal-emulator 'echo builds'
        git init -q game
        printf %040d 1 >game/.git/HEAD  # the commit
        chown -R 1234 game
        expect plays game/play
        expect plays game/tools/start-from-menu
    )"),
              0);
}

TEST(Checkout, IsBuiltAnewAfterAnUpgradeOfLibraries) {
    // build prints "kept" if the folder bin is still there afterwards. A change in the last part
    // of a version, 9.1.0 to 9.1.2, keeps it, but 1.7.3 to 1.11.3 clears the old build.
    EXPECT_EQ(RunInCheckout(R"(
        for program in game/tools/install-packages programs/{cmake,ninja,setsid}; do replace $program; done
        replace programs/dpkg-query 'echo "installed $package"'
        build() { package=$1 game/tools/build play && [ -e game/build/play/bin ] && echo kept; }
        expect kept build 'libfmt-dev 9.1.0'
        expect kept build 'libfmt-dev 9.1.2'
        expect kept build 'libzip-dev 1.7.3'
        expect '' build 'libzip-dev 1.11.3'
    )"),
              0);
}

/// Clang refuses a precompiled header if one of its headers has changed, and Ninja doesn't notice all upgrades.
TEST(Checkout, PrecompilesHeadersAnewIfOneWasInstalledLater) {
    // The list names a header that no longer exists and a file that does. A precompiled header
    // from now is newer than that file and stays; one dated 1990 is older, so it goes together
    // with its checksum. This must also work when the checksum is already missing.
    EXPECT_EQ(RunInCheckout(R"(
        for program in game/tools/install-packages programs/{cmake,ninja,setsid}; do replace $program; done
        mkdir -p game/build/play/CMakeFiles/precompiled.dir
        header=game/build/play/CMakeFiles/precompiled.dir/cmake_pch.hxx.pch
        touch $header.sum
        echo '/usr/include/gone.h /usr/bin/env' >$header.sum.d
        build() { touch -d "$1" $header && game/tools/build play && ls -m ${header%/*}; }
        expect '*.pch, *.sum, *.sum.d' build now
        expect cmake_pch.hxx.pch.sum.d build 1990-01-01
        expect cmake_pch.hxx.pch.sum.d build 1990-01-01  # the last build was broken off
    )"),
              0);
}

TEST(Checkout, IsBuiltAnewIfItsCompilerIsTooOld) {
    // The first number alone doesn't decide: 13.0.1 and 15.0.7 clear the build, while 13.3.0 and
    // 15.1.0 keep it. The folders are created anew for each version, since the one before may have
    // cleared them.
    EXPECT_EQ(RunInCheckout(R"(
        for program in game/tools/install-packages programs/{cmake,ninja,setsid}; do replace $program; done
        build() {
            mkdir -p game/build/play/{bin,CMakeFiles/3.25.1}
            echo "CMAKE_CXX_COMPILER_VERSION \"$1\"" >game/build/play/CMakeFiles/3.25.1/CMakeCXXCompiler.cmake
            game/tools/build play && [ -e game/build/play/bin ] && echo kept
        }
        for version in 12.2.0 13.0.1 14.0.6 15.0.7; do expect '' build $version; done
        for version in 13.3.0 14.2.0 15.1.0 16.0.6 19.1.7; do expect kept build $version; done
    )"),
              0);
}

TEST(Checkout, IsBuiltWithoutAptGetAndNamesTheListOfPackagesTheFirstTime) {
    // The folder "others" links to all system programs but apt-get, and PATH leads only there and
    // to the replacements. The false cmake leaves a build.ninja, so the second build isn't the
    // first any more and must print nothing.
    EXPECT_EQ(RunInCheckout(R"(
        mkdir others
        ln -s /usr/bin/* others
        rm -f others/apt-get
        PATH=$PWD/programs:$PWD/others
        for program in programs/{ninja,setsid}; do replace $program; done
        replace programs/cmake 'touch build/play/build.ninja'
        replace game/tools/install-packages 'echo asks for the password'
        expect '*no apt-get*packages.txt*' game/tools/build play
        expect '' game/tools/build play
    )"),
              0);
}

TEST(Checkout, IsBuiltWithoutSettingsForOtherPrograms) {
    // The false ninja writes down what it was given. The chosen compiler is passed on, CPATH
    // arrives empty, which leaves two spaces in the pattern, and a JOBS that isn't a number is
    // replaced by one.
    EXPECT_EQ(RunInCheckout(R"(
        for program in game/tools/install-packages programs/{cmake,setsid}; do replace $program; done
        replace programs/ninja 'echo "$CXX, $CPATH $*" >seen'
        CXX=g++ CPATH=/home/her/conda/include JOBS=max game/tools/build play
        expect 'g++,  -C build/play -j [0-9]*' cat game/seen
    )"),
              0);
}

/// The script's folders are led into the test's, and programs that would change the machine do nothing.
TEST(Checkout, InstallsAndUpdatesTheServerWithoutLosingAccounts) {
    // Each false server carries its build's name in a comment, so installed shows the program and
    // the accounts together. Wrong options and a running server, played by the file "runs", must
    // stop the script before it copies anything. The first installation takes over the accounts
    // but not the linked message. Later ones replace the program and keep "old", even though the
    // checkout's accounts now say "new". When cp fails for the third build, the second must stay
    // in place with no leftover folders.
    EXPECT_EQ(RunInCheckout(R"(
        mkdir -p {etc/systemd/system,var/lib,stratolance,game/content,game/build/play/lib}
        sed -Ei "s#/(etc|opt|var)/#$PWD&#g" game/tools/install-server
        for program in game/tools/build programs/{adduser,chown,journalctl,sleep,sync,systemctl}; do replace $program; done
        replace programs/sudo '"$@"'
        replace programs/getent  # would lead root to the accounts of the checkout's owner
        replace programs/pgrep "[ -e $PWD/runs ]"
        build() { replace game/build/play/bin/metagame_server "[ \"\$2\" != --wrong ] # $1"; }
        installed() { expect "$1" cat opt/stratolance/bin/metagame_server var/lib/stratolance/metagame.db; }
        install=game/tools/install-server

        build first
        expect '*name its address*' $install
        expect '*still running*' $install --wrong
        expect "*can't have the option --shut-out*" $install --address 203.0.113.5 --shut-out bans.txt
        expect '*without any.' $install --address 203.0.113.5 --key '/50% off'
        echo old >stratolance/metagame.db
        ln -s metagame.db stratolance/message.txt  # could be a private file, which all players would read
        touch runs
        expect '*end the metagame_server*' $install
        installed '*first*No such file*'
        rm runs
        expect 'Copied*' $install
        installed '*first*old'
        expect metagame.db ls var/lib/stratolance
        keeps_awake() { expect "$1" grep -hc /sleep.conf.d/%N.conf etc/systemd/system/*; }
        keeps_awake 2
        sed -i /sleep.conf.d/d etc/systemd/system/stratolance.service  # as earlier versions have installed it
        cp etc/systemd/system/{stratolance,second}.service
        mkdir etc/systemd/sleep.conf.d
        touch etc/systemd/sleep.conf.d/stratolance.conf
        replace programs/systemctl '[ "${1#is-}" = "$1" ]'  # neither active nor enabled
        expect '*has ended again*' $install
        expect '' ls etc/systemd/sleep.conf.d
        replace programs/systemctl

        echo new >stratolance/metagame.db
        build second
        replace programs/systemctl '[ "$1" = daemon-reload ]'  # the service's file is gone
        expect '*are newer*' $install
        replace programs/systemctl
        expect '' $install
        installed '*second*old'
        keeps_awake $'2\n2'
        expect '*metagame_server --address 203.0.113.5 --key "/50%% off" --database*' cat etc/systemd/system/*

        build third
        replace programs/cp 'echo full; exit 1'
        expect 'full*still running*' $install
        installed '*second*old'
        expect $'bin\ncontent\nlib' ls opt/stratolance
    )"),
              0);
}
