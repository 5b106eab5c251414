/*
 * Checks pictures that change over time: animated images and sprite sheets, the video player, and
 * the GIF decoder. Time passes only through the seconds given to RunFrame, so the frame shown at
 * each step can be calculated. The player gets its films from an opener that the tests replace
 * with small decoders, and its events are collected in a string, which fixes their order and
 * number. The decoder is fed a file from memory, whole, cut off and with a changed size.
 */
#include <gmock/gmock.h>

#include "engine/ui/MovingImage.h"
#include "engine/ui/VideoPlayer.h"
#include "engine/world/World.h"

using namespace Engine;

TEST(MovingImage, ShowsEachFrameForItsDuration) {
    World world;
    auto& image = Entity::Create("gif").Add<MovingImage>();
    image.GetRect().SetSize({200, 10});
    image.SetKeepRatio(true);
    MovingPicture gif;
    // The frames last 2, 2 and 4 ticks of 0.05 seconds, so the picture repeats after 8 ticks.
    for (auto [width, seconds] : {std::pair{4, 0.1f}, {8, 0.1f}, {4, 0.2f}}) {
        gif.frames.push_back({Picture(width, 4), seconds});
    }
    image.SetFrames(gif);
    std::string frames;
    for (int tick = 0; tick < 9; ++tick) {
        // The frame is noted before time moves on, so the ninth character already belongs to the
        // second round.
        frames += std::to_string(image.Frame());
        world.RunFrame(0.05);
    }
    EXPECT_EQ(frames, "001122220");
    world.RunFrame(0.05);
    EXPECT_EQ(image.Frame(), 1);
    EXPECT_EQ(image.GetTexture()->Width(), 8);
    EXPECT_EQ(image.UvRect(), (Rect{0, 0, 1, 1})) << "the whole frame is visible";
    // The width of 200 stays and the height follows the 8 × 4 frame. The square frames would give
    // 200.
    EXPECT_FLOAT_EQ(image.GetRect().Height(), 100);

    image.SetSheet(Texture::Create({.width = 40, .height = 20}), 4, 2, 10);
    world.RunFrame(0.1);
    // A sheet of 4 columns and 2 rows starts at the top left, and v runs upwards: frame 1 is at u
    // = 1/4 and v = 1/2.
    EXPECT_EQ(image.UvRect(), (Rect{0.25f, 0.5f, 0.25f, 0.5f}));
    for (int i = 0; i < 4; ++i) world.RunFrame(0.1);
    // Frame 5 is the second cell of the lower row, so v is 0.
    EXPECT_EQ(image.UvRect(), (Rect{0.25f, 0, 0.25f, 0.5f}));
    for (int i = 0; i < 3; ++i) world.RunFrame(0.1);
    // Frame 8 would be behind the last cell, so the sheet starts again.
    EXPECT_EQ(image.Frame(), 0);
}

namespace {
// A film of one second that has its picture at once, whatever time is asked for.
class Film : public IVideoDecoder {
public:
    double Duration() const override { return 1; }
    std::shared_ptr<Texture> FrameAt(double) override { return picture; }
    std::shared_ptr<Texture> picture = Texture::Create({.width = 16, .height = 9});
};

/// A film that is still loading, until the test provides a picture or a problem.
class SlowFilm : public IVideoDecoder {
public:
    struct Progress {
        std::shared_ptr<Texture> picture;
        std::string problem;
    };
    explicit SlowFilm(const Progress& progress) : progress(progress) {}
    double Duration() const override { return 10; }
    // A null picture means that the film is still loading; a problem is reported by an exception,
    // even after pictures have been returned.
    std::shared_ptr<Texture> FrameAt(double) override {
        if (!progress.problem.empty()) throw std::runtime_error(progress.problem);
        return progress.picture;
    }

private:
    // Held by reference, so that the test can change the progress after the player has opened the
    // film.
    const Progress& progress;
};
}  // namespace

TEST(VideoPlayer, PlaysSupportedFilesAndReportsOthers) {
    World world;
    auto& player = Entity::Create("video").Add<VideoPlayer>();
    std::string log;
    Subscriptions all;
    all += player.OnPrepared.Subscribe([&](auto&) { log += "prepared "; });
    all += player.OnStarted.Subscribe([&](auto&) { log += "started "; });
    all += player.OnFinished.Subscribe([&](auto&) { log += "finished "; });
    all += player.OnError.Subscribe([&](auto&, auto& problem) { log += problem + " "; });
    // No opener has been set in this test yet, so playing has to fail with an event and not with
    // an exception.
    player.SetUrl("http://nowhere/film");
    player.Play();
    world.RunFrame();
    EXPECT_EQ(player.GetState(), VideoPlayer::State::Failed);
    EXPECT_EQ(log, "no decoder for films ");

    log.clear();
    SetVideoOpener([](const std::string&) { return std::make_unique<Film>(); });
    // A failed player tries again when it is told to play, now with the new opener.
    player.Play();
    world.RunFrame(0.5);
    EXPECT_EQ(log, "prepared started ");
    EXPECT_TRUE(player.GetTexture());
    player.Pause();
    // Paused time doesn't count, however long the frame is.
    world.RunFrame(3);
    EXPECT_DOUBLE_EQ(player.Time(), 0.5);
    player.Play();
    // 0.5 + 0.6 is beyond the duration of 1, and without looping the player stops there.
    world.RunFrame(0.6);
    EXPECT_EQ(player.GetState(), VideoPlayer::State::Finished);
    player.loops = true;
    player.Play();
    // A looping film reports its end and carries the rest over: 1.25 - 1 = 0.25.
    world.RunFrame(1.25);
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_DOUBLE_EQ(player.Time(), 0.25);
    // The film is prepared once, while "started" comes with each call of Play.
    EXPECT_EQ(log, "prepared started started finished started finished ");
}

TEST(VideoPlayer, WaitsForTheFirstPictureAndReportsLateProblems) {
    World world;
    SlowFilm::Progress progress;
    SetVideoOpener([&](const std::string&) { return std::make_unique<SlowFilm>(progress); });
    auto& player = Entity::Create("video").Add<VideoPlayer>();
    std::string problems;
    const Subscription error = player.OnError.Subscribe([&](auto&, auto& problem) { problems += problem + " "; });
    player.SetUrl("http://nowhere/film");
    player.Play();
    // These 15 seconds exceed the film's 10, yet time stands still until there is a picture to
    // show.
    for (int i = 0; i < 30; ++i) world.RunFrame(0.5);
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_EQ(player.Time(), 0);

    progress.picture = Texture::Create({.width = 16, .height = 9});
    world.RunFrame(0.5);
    EXPECT_DOUBLE_EQ(player.Time(), 0.5);
    EXPECT_TRUE(player.GetTexture());

    progress.problem = "damaged";
    for (int i = 0; i < 3; ++i) world.RunFrame(0.5);
    EXPECT_EQ(player.GetState(), VideoPlayer::State::Failed);
    // The problem is reported once, although three frames ran, and with the type of the exception
    // in front.
    EXPECT_EQ(problems, "std::runtime_error: damaged ");
    EXPECT_FALSE(player.GetTexture()) << "the background is dark again";
}

TEST(Gif, CombinesEachFrameWithThePreviousOne) {
    // Frames: red, 4 × 3; blue, 2 × 2 at (1, 0), removed afterwards; green at (3, 2).
    // clang-format off
    std::vector<uint8_t> file{
        0x47, 0x49, 0x46, 0x38, 0x39, 0x61, 0x04, 0x00, 0x03, 0x00, 0xf0, 0x00, 0x00, 0xff, 0x00, 0x00, 0x00, 0x00, 0x00, 0x21,
        0xf9, 0x04, 0x04, 0x19, 0x00, 0x00, 0x00, 0x21, 0xff, 0x0b, 0x4e, 0x45, 0x54, 0x53, 0x43, 0x41, 0x50, 0x45, 0x32, 0x2e,
        0x30, 0x03, 0x01, 0x00, 0x00, 0x00, 0x2c, 0x00, 0x00, 0x00, 0x00, 0x04, 0x00, 0x03, 0x00, 0x00, 0x02, 0x03, 0x84, 0x8f,
        0x56, 0x00, 0x21, 0xf9, 0x04, 0x08, 0x00, 0x00, 0x00, 0x00, 0x2c, 0x01, 0x00, 0x00, 0x00, 0x02, 0x00, 0x02, 0x00, 0x80,
        0x00, 0x00, 0xff, 0x00, 0x00, 0x00, 0x02, 0x02, 0x84, 0x51, 0x00, 0x21, 0xf9, 0x04, 0x04, 0x32, 0x00, 0x00, 0x00, 0x2c,
        0x03, 0x00, 0x02, 0x00, 0x01, 0x00, 0x01, 0x00, 0x80, 0x00, 0xff, 0x00, 0x00, 0x00, 0x00, 0x02, 0x02, 0x44, 0x01, 0x00,
        0x3b,
    };
    // clang-format on
    auto gif = MovingPicture::DecodeGif(std::as_bytes(std::span(file)));
    ASSERT_EQ(gif.frames.size(), 3u);
    auto drawn = [&](size_t frame) {
        std::string text;
        // Row 0 of a picture is at the bottom, so counting down writes the top row first.
        for (int y = 2; y >= 0; --y) {
            for (int x = 0; x < 4; ++x) {
                uint32_t pixel = gif.frames[frame].picture.At(x, y);
                // Red is in the lowest byte and alpha in the highest. Other colours count as
                // green, and 0 is transparent.
                text += pixel == 0 ? '.' : pixel == 0xFF0000FF ? 'r' : pixel == 0xFFFF0000 ? 'b' : 'g';
            }
            text += ' ';
        }
        return text;
    };
    EXPECT_EQ(drawn(0), "rrrr rrrr rrrr ");
    EXPECT_EQ(drawn(1), "rbbr rbbr rrrr ");
    // Removing the blue square leaves its pixels transparent; the red below it doesn't come back.
    EXPECT_EQ(drawn(2), "r..r r..r rrrg ");
    EXPECT_FLOAT_EQ(gif.frames[0].seconds, 0.25f);
    EXPECT_FLOAT_EQ(gif.frames[1].seconds, 0.1f) << "shorter durations are raised to a tenth of a second";

    // Files that end early, even empty ones, have to give an exception instead of a partial
    // result.
    for (size_t size : {0, 5, 30, 60, 100}) {
        EXPECT_THROW(MovingPicture::DecodeGif(std::as_bytes(std::span(file)).first(size)), std::runtime_error) << size;
    }
    file[7] = file[9] = 0xFF;  // Claims a screen of 4 billion pixels.
    EXPECT_THAT([&] { MovingPicture::DecodeGif(std::as_bytes(std::span(file))); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("too large")));
}
