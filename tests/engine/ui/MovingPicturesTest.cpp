#include <gtest/gtest.h>

#include "engine/ui/MovingImage.h"
#include "engine/ui/VideoPlayer.h"
#include "engine/world/World.h"

using namespace Engine;

TEST(MovingImage, ShowsFramesForTheirTime) {
    World world;
    auto& image = Entity::Create("gif").Add<MovingImage>();
    image.GetRect().SetSize({200, 10});
    image.SetKeepRatio(true);
    MovingPicture gif;
    for (auto [width, seconds] : {std::pair{4, 0.1f}, {8, 0.1f}, {4, 0.2f}}) {
        gif.frames.push_back({Picture(width, 4), seconds});
    }
    image.SetFrames(gif);
    std::string frames;
    for (int tick = 0; tick < 9; ++tick) {
        frames += std::to_string(image.Frame());
        world.RunFrame(0.05);
    }
    EXPECT_EQ(frames, "001122220");
    world.RunFrame(0.05);
    EXPECT_EQ(image.Frame(), 1);
    EXPECT_FLOAT_EQ(image.GetRect().Height(), 100);

    image.SetSheet(Texture::Create({.width = 40, .height = 20}), 4, 2, 10);
    world.RunFrame(0.1);
    EXPECT_EQ(image.UvRect(), (Rect{0.25f, 0.5f, 0.25f, 0.5f}));
    for (int i = 0; i < 4; ++i) world.RunFrame(0.1);
    EXPECT_EQ(image.UvRect(), (Rect{0.25f, 0, 0.25f, 0.5f}));
    for (int i = 0; i < 3; ++i) world.RunFrame(0.1);
    EXPECT_EQ(image.Frame(), 0);
}

namespace {
class Film : public IVideoDecoder {
public:
    double Duration() const override { return 1; }
    std::shared_ptr<Texture> FrameAt(double) override { return picture; }
    std::shared_ptr<Texture> picture = Texture::Create({.width = 16, .height = 9});
};
}  // namespace

TEST(VideoPlayer, PlaysWhatADecoderOpensAndReportsWhatNoneDoes) {
    World world;
    auto& player = Entity::Create("video").Add<VideoPlayer>();
    std::string log;
    Subscriptions all;
    all += player.OnPrepared.Subscribe([&](auto&) { log += "prepared "; });
    all += player.OnStarted.Subscribe([&](auto&) { log += "started "; });
    all += player.OnFinished.Subscribe([&](auto&) { log += "finished "; });
    all += player.OnError.Subscribe([&](auto&, auto& problem) { log += problem + " "; });
    player.SetUrl("http://nowhere/film");
    player.Play();
    world.RunFrame();
    EXPECT_EQ(player.GetState(), VideoPlayer::State::Failed);
    EXPECT_EQ(log, "no decoder for films ");

    log.clear();
    SetVideoOpener([](const std::string&) { return std::make_unique<Film>(); });
    player.Play();
    world.RunFrame(0.5);
    EXPECT_EQ(log, "prepared started ");
    EXPECT_TRUE(player.GetTexture());
    player.Pause();
    world.RunFrame(3);
    EXPECT_DOUBLE_EQ(player.Time(), 0.5);
    player.Play();
    world.RunFrame(0.6);
    EXPECT_EQ(player.GetState(), VideoPlayer::State::Finished);
    player.loops = true;
    player.Play();
    world.RunFrame(1.25);
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_DOUBLE_EQ(player.Time(), 0.25);
    EXPECT_EQ(log, "prepared started started finished started finished ");
}
