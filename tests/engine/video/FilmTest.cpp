/*
 * Checks how films are decoded and played, with small films that are built in memory. The reader
 * tests decode them directly, picture by picture. The player test serves them from a local web
 * server and runs a world until the player shows a picture, finishes or fails. It uses one player
 * throughout, so each new address also replaces the film before it.
 */
#include "engine/video/Film.h"

#include <gtest/gtest.h>

#include "engine/net/HttpListener.h"
#include "engine/video/FilmReader.h"
#include "support/Await.h"

using namespace Engine;

namespace {

/// A film that is red for a quarter of a second, then partly blue for half a second.
const std::string SmallFilm = [] {
    constexpr uint8_t bytes[] = {0x47, 0x49, 0x46, 0x38, 0x39, 0x61, 0x04, 0x00, 0x03, 0x00, 0xf0, 0x00, 0x00,
                                 0xff, 0x00, 0x00, 0x00, 0x00, 0x00, 0x21, 0xf9, 0x04, 0x04, 0x19, 0x00, 0x00,
                                 0x00, 0x2c, 0x00, 0x00, 0x00, 0x00, 0x04, 0x00, 0x03, 0x00, 0x00, 0x02, 0x03,
                                 0x84, 0x8f, 0x56, 0x00, 0x21, 0xf9, 0x04, 0x04, 0x32, 0x00, 0x00, 0x00, 0x2c,
                                 0x01, 0x00, 0x00, 0x00, 0x02, 0x00, 0x02, 0x00, 0x80, 0x00, 0x00, 0xff, 0x00,
                                 0x00, 0x00, 0x02, 0x02, 0x84, 0x51, 0x00, 0x3b};
    // The length is passed because the data contains zero bytes, where a string made from the
    // pointer alone would end.
    return std::string(reinterpret_cast<const char*>(bytes), sizeof bytes);
}();

/// A film of one picture in a single colour. Its width isn't a multiple of 16.
const std::string EvenFilm =
    "YUV4MPEG2 W20 H16 F1:1 C420jpeg\nFRAME\n" + std::string(20 * 16, 'x') + std::string(20 * 16 / 2, 'y');

/// Returns a film as browsers record it: the file doesn't say how long it is. It shows three pictures for 0.1 s each.
/// If the first one lacks some of its 12 bytes, nothing can be shown at the beginning.
std::string RecordedFilm(size_t bytesOfFirst) {
    using namespace std::string_literals;
    // The second byte also counts the four bytes between it and the colour: 12 bytes of colour
    // give 0x90, which is 0x80 plus 16. The s suffix keeps the zero byte in the string.
    const auto picture = [](char time, char color, size_t bytes) {
        return "\xA3"s + char(0x84 + bytes) + "\x81\0"s + time + "\x80" + std::string(bytes, color);
    };
    return "\x1A\x45\xDF\xA3\x87\x42\x82\x84webm\x18\x53\x80\x67\xFF"
           "\x16\x54\xAE\x6B\xA8\xAE\xA6\xD7\x81\x01\x83\x81\x01"
           "\x86\x8EV_UNCOMPRESSED\xE0\x8E\xB0\x81\x04\xBA\x81\x02\x2E\xB5\x24\x84I420\x1F\x43\xB6\x75\xFF\xE7\x81\0"s +
           picture(0, 'a', bytesOfFirst) + picture(100, 'b', 12) + picture('\xC8', 'c', 12);
}

constexpr uint32_t Red = 0xFF0000FF, Blue = 0xFFFF0000;

}  // namespace

TEST(FilmReaderTest, ReadsFramesInOrder) {
    FilmReader film(SmallFilm);
    EXPECT_NEAR(film.Duration(), 0.75, 0.01);
    // The second round starts from Rewind and must give the same pictures, with no blue left over
    // in the first.
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(film.Next());
        EXPECT_EQ(film.Time(), 0);
        EXPECT_EQ(film.Draw(), Picture(4, 3, Red));
        ASSERT_TRUE(film.Next());
        EXPECT_NEAR(film.Time(), 0.25, 0.001);
        EXPECT_EQ(film.Draw().At(1, 2), Blue) << "the blue part is in the upper row";
        // The second picture covers only a part, so the red of the first stays visible elsewhere.
        EXPECT_EQ(film.Draw().At(1, 0), Red);
        EXPECT_FALSE(film.Next());
        film.Rewind();
    }
    EXPECT_THROW(FilmReader("nonsense"), std::runtime_error);
    EXPECT_THROW(FilmReader("#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\nfile:///etc/passwd\n"), std::runtime_error);
}

TEST(FilmReaderTest, FillsWholePicturesOfAnyWidth) {
    FilmReader film(EvenFilm);
    ASSERT_TRUE(film.Next());
    const Picture picture = film.Draw();
    // The expected colour comes from the picture itself, so only evenness counts. The last 4 of
    // the 20 columns, beyond a multiple of 16, must match too.
    EXPECT_EQ(picture, Picture(20, 16, picture.At(0, 0)));
}

TEST(FilmTest, PlaysFromAWebAddress) {
    World world;
    // Port 0 lets the system choose a free port, which Port() then reports.
    HttpListener service("127.0.0.1", 0, [](const HttpCall& call) {
        if (call.path == "/film") return HttpAnswer{.body = SmallFilm};
        if (call.path == "/recorded") return HttpAnswer{.body = RecordedFilm(12)};
        if (call.path == "/late") return HttpAnswer{.body = RecordedFilm(1)};
        // The first 100 bytes are 38 bytes of headers and 62 of the 480 that the picture needs.
        return call.path == "/cut" ? HttpAnswer{.body = EvenFilm.substr(0, 100)} : HttpAnswer{.status = 404};
    });
    const std::string url = "http://127.0.0.1:" + std::to_string(service.Port());
    EXPECT_THROW(OpenFilm("file:///etc/passwd"), std::invalid_argument);
    SetVideoOpener(OpenFilm);
    auto& player = Entity::Create("video").Add<VideoPlayer>();
    player.loops = true;
    player.SetUrl(url + "/film");
    player.Play();
    Support::RunUntil(world, [&] { return player.GetTexture() != nullptr; });
    EXPECT_EQ(player.GetTexture()->Width(), 4);
    EXPECT_NEAR(player.Duration(), 0.75, 0.01);
    // Two seconds are more than two rounds of 0.75 s, so the film is still playing only because it
    // loops.
    world.RunFor(2);
    EXPECT_TRUE(player.IsPlaying());

    int rounds = 0;
    const Subscription finished = player.OnFinished.Subscribe([&](auto&) { ++rounds; });
    player.SetUrl(url + "/recorded");
    player.Play();
    Support::RunUntil(world, [&] { return rounds == 2; });
    // The file doesn't state its length. Three pictures of 0.1 s each make 0.3 s, checked after
    // two whole rounds.
    EXPECT_NEAR(player.Duration(), 0.3, 0.01);

    player.SetUrl(url + "/late");
    player.Play();
    Support::RunUntil(world, [&] { return player.GetTexture() != nullptr; });
    for (const char* broken : {"/none", "/cut"}) {
        player.SetUrl(url + broken);
        player.Play();
        Support::RunUntil(world, [&] { return player.GetState() == VideoPlayer::State::Failed; });
    }
}
