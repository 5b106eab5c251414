/*
 * Takes screenshots of chosen frames and prints how the state of the player's match changes while
 * a bot flies. MatchAlbum reads its wishes from the environment once, then works at the end of
 * each frame: it first saves the frame before, then describes the match in a few words. When that
 * description changes, Say prints it and turns frame numbers counted from an event into absolute
 * ones. The list of absolute frames is shared: it decides which pictures are saved and also which
 * frames are drawn at all.
 */
#include "showroom/Album.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/world/World.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/jets/bots/JetAISystem.h"
#include "match/jets/targeting/JetTargetableSystem.h"

using namespace Engine;
using namespace Stratolance::Match;

namespace {

class MatchAlbum : public Component {
public:
    void OnCreate() override {
        GetWorld().GetScenes().Keep(Owner());
        if (const char* wish = std::getenv("STRATOLANCE_ALBUM")) Open(wish);
    }
    void OnLateFrame() override {
        // The picture taken now shows the frame before, so both the search and the file name use
        // the count minus 1. A wish for frame 400 is saved during frame 401, with 400 in its name.
        const bool taken = std::ranges::find(frames, GetWorld().Time().FrameCount() - 1) != frames.end();
        if (taken) SavePicture(TakeScreenshot(), Format(file, GetWorld().Time().FrameCount() - 1));
        // Events come from Watch alone, so frames counted from an event also need
        // STRATOLANCE_PILOT. If there are several matches, the first is watched.
        auto& matches = ComponentsContainer<MatchControllerClient>::ListIterator();
        if (std::getenv("STRATOLANCE_PILOT") && !matches.empty()) Watch(*matches.front());
    }

private:
    // Splits the wish at white space. "a-{0}.png 400 dead 5 60" gives the file a-{0}.png, frames =
    // {400} and framesAfter = {dead 5, dead 60}: an event name applies to all numbers up to the
    // next name.
    void Open(const char* wish) {
        std::istringstream words(wish);
        words >> file;
        std::string event;
        for (std::string word; words >> word;) {
            // atoi returns 0 for a word that doesn't begin with a number, which marks it as an
            // event name. Frame 0 can't be requested for the same reason.
            const int frame = std::atoi(word.c_str());
            if (!frame) {
                event = word;
            } else if (event.empty()) {
                frames.push_back(frame);
            } else {
                framesAfter.emplace_back(event, frame);
            }
        }
        int width = 1280, height = 720;
        if (const char* size = std::getenv("STRATOLANCE_ALBUM_SIZE")) std::istringstream(size) >> width >> height;
        GraphicsDevice::OpenOffscreen(GetWorld(), width, height);
        // Draw some frames before each screenshot, because effects build up over several frames.
        constexpr int Before = 30;
        // Wraps the system's existing update, which is copied into draw before the new function
        // replaces it. For frame 400, frames 370 to 400 are drawn and others are skipped. The list
        // is read anew each time, so frames added later by an event count too, but with an offset
        // below 30 they get fewer frames to build up. The function uses this, so the album must
        // live as long as the loop calls it.
        auto& update = FindSystem(GetWorld().Loop(), typeid(Phase::FinishRendering))->update;
        update = [this, &world = GetWorld(), draw = update] {
            const int now = int(world.Time().FrameCount());
            if (std::ranges::any_of(frames, [&](int frame) { return now <= frame && now >= frame - Before; })) draw();
        };
    }

    void Watch(MatchControllerClient& match) {
        JetSystemsController& jet = match.PlayerJet();
        // Subscribes once. If the match has no active jets yet, the list stays empty and the next
        // frame tries again.
        if (listening.Empty()) Listen(match);
        if (match.Status() != MatchStatus::Ongoing) return Say(match.Status() == MatchStatus::Done ? "over" : "begins");
        auto& pilot = *jet.Get<JetAISystem>();
        // Checked in each frame of an ongoing match, so the bot takes over again if it is found
        // disabled while the jet is alive.
        if (!pilot.Enabled() && jet.healthComponent->IsAlive()) {
            pilot.gamemodeKey = match.GameModeKey();
            pilot.SetEnabled(true);
            jet.Get<TargetComponent>()->machineGunAutoShoot = true;
        }
        const auto& target = *jet.Get<TargetComponent>();
        const auto& self = *jet.Get<TargetableComponent>();
        std::string now;
        if (!jet.healthComponent->IsAlive()) now += " dead";
        if (self.HasMissile()) now += " missile";
        if (self.HasLock()) now += " aimed-at";
        if (target.HasLock()) now += " lock";
        // A target with an idComponent counts as a jet, one without as a ship.
        if (target.CurrentTarget()) now += target.CurrentTarget()->idComponent ? " jet" : " ship";
        if (jet.healthComponent->health < jet.healthComponent->maxHealth) now += " hurt";
        if (self.insideCloud) now += " cloud";
        const auto& clouds = ComponentsContainer<CloudComponent>::ListIterator();
        for (const Camera* camera : GetWorld().FindAll<Camera>()) {
            const bool blind = !clouds.empty() && clouds.front()->Contains(camera->Owner().Position()).value_or(false);
            if (blind && camera->IsActiveAndEnabled()) now += " blind-" + camera->Owner().Name();
        }
        Say(now);
    }
    void Listen(MatchControllerClient& match) {
        for (JetSystemsController* one : match.ActiveJets()) {
            // Captures the jet's pointer by value, because the loop variable changes. The source
            // can be null, which prints -1 and "?". The temporary string lives until printf
            // returns, so its c_str() stays valid.
            listening += one->healthComponent->OnDestroyed.Subscribe([this, one](const DamageSource* source) {
                std::printf("%d: jet %d destroyed by %d, %s\n", int(GetWorld().Time().FrameCount()),
                            one->idComponent->jetIndex, source ? source->jetIndex : -1,
                            source ? std::string(EnumName(source->damageType)).c_str() : "?");
            });
        }
    }
    void Say(const std::string& now) {
        if (now == said) return;
        said = now;
        // Looks for the name anywhere in the state, so "blind" also finds " blind-Camera". With
        // "dead 5 60" and a death in frame 812, frames 817 and 872 are added. Erasing the entries
        // makes them count from the first occurrence only.
        std::erase_if(framesAfter, [&](const auto& one) {
            if (now.find(one.first) == std::string::npos) return false;
            frames.push_back(int(GetWorld().Time().FrameCount()) + one.second);
            return true;
        });
        std::printf("%d:%s\n", int(GetWorld().Time().FrameCount()), now.c_str());
    }

    std::string file, said;
    std::vector<int> frames;
    /// Frame numbers counted from an event, by the event's name.
    std::vector<std::pair<std::string, int>> framesAfter;
    Subscriptions listening;
};

/// Runs the whole game, beginning with its start screen.
struct WatchedGame : Component {
    void OnCreate() override {
        Stratolance::KeepAlbum();
        loading = GetWorld().GetScenes().Load("StartScene");
    }
    Task<> loading;
};
const RegisterComponents<MatchAlbum, WatchedGame> registeredAlbum;

}  // namespace

void Stratolance::KeepAlbum() {
    // Only the presence of a variable counts, so STRATOLANCE_PILOT=0 also creates the album.
    if (std::getenv("STRATOLANCE_PILOT") || std::getenv("STRATOLANCE_ALBUM")) Entity::Create("Album").Add<MatchAlbum>();
}
