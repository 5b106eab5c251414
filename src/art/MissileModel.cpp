/*
 * Builds missiles from a table of sizes and colours. The body is lofted from the tail to the nose
 * in coloured sections, and two sets of four fins are added to the same builder. Neighbouring
 * sections repeat the ring between them, so their ends have to stay equal or gaps appear.
 */
#include "art/MissileModel.h"

#include "art/Blade.h"
#include "engine/generate/MeshBuilder.h"
#include "engine/generate/StableMath.h"

namespace Art {

std::shared_ptr<Mesh> MakeMissile(std::string_view type) {
    struct Look {
        std::string_view type;
        float length, radius, fins;
        Color body, nose;
    };
    static constexpr Look Looks[] = {
        {"missile_default", 3.2f, 0.1f, 0.3f, Color::Rgb(0xE4E7EA), Color::Rgb(0x4A525A)},
        {"missile_fast", 3.4f, 0.08f, 0.24f, Color::Rgb(0xF2F4F6), Color::Rgb(0xE2572B)},
        {"missile_strong", 3.6f, 0.17f, 0.4f, Color::Rgb(0x5B636B), Color::Rgb(0xD23B2E)},
        {"missile_tracking", 3, 0.1f, 0.42f, Color::Rgb(0xDDE3E8), Color::Rgb(0x2C6FC4)},
        {"missile_cluster", 3.1f, 0.2f, 0.34f, Color::Rgb(0x8A9359), Color::Rgb(0xF0B429)},
        {"missile_auto_aim", 2.9f, 0.1f, 0.36f, Color::Rgb(0xE4E7EA), Color::Rgb(0x52C93F)},
        {"missile_radar_jammer", 3.2f, 0.13f, 0.3f, Color::Rgb(0x3C434B), Color::Rgb(0xA259E6)},
        {"missile_long_range", 4.2f, 0.12f, 0.32f, Color::Rgb(0xE4E7EA), Color::Rgb(0xF0B429)},
        {"missile_rapid_fire", 1.9f, 0.07f, 0.2f, Color::Rgb(0xC8CDD2), Color::Rgb(0x23C9C9)},
    };
    const Look* look = &Looks[0];
    // Matching the start of the name lets all tiers share a look. The last match wins, so an entry
    // that extends the name of another has to come after it.
    for (const Look& known : Looks) {
        if (type.starts_with(known.type)) look = &known;
    }
    float half = look->length / 2, radius = look->radius;
    auto ring = [&](float z, float size) { return RoundedRing({0, 0, z}, radius * size, radius * size, 0, 12); };
    MeshBuilder b;
    b.SetColor(Color::Rgb(0x2A2D31));
    b.Loft({ring(-half, 0.8f), ring(-half + 0.08f, 1)}, true, false);
    b.SetColor(look->body);
    b.Loft({ring(-half + 0.08f, 1), ring(half * 0.25f, 1)}, false, false);
    b.SetColor(look->nose);
    b.Loft({ring(half * 0.25f, 1), ring(half * 0.32f, 1)}, false, false);
    b.SetColor(look->body);
    // Needs a length above 10 radii, or this section would run backwards: half - 3.4 * radius must
    // exceed 0.32 * half. "missile_cluster", the stoutest, has 3.1 against 2.
    b.Loft({ring(half * 0.32f, 1), ring(half - radius * 3.4f, 1)}, false, false);
    b.SetColor(look->nose);
    b.Loft({ring(half - radius * 3.4f, 1), ring(half - radius * 1.5f, 0.72f), ring(half, 0.08f)}, false, true);
    for (int i = 0; i < 4; ++i) {
        // Starts at 45 degrees, so the fins form an X.
        float turn = (45 + 90 * float(i)) * DegreesToRadians;
        Vector3 out{Stable::Sin(turn), Stable::Cos(turn), 0};
        auto fin = [&](float z, float span, float chord) {
            b.SetColor(Lerp(look->body, look->nose, 0.35f));
            // The root lies inside the body, at 0.8 radii, so that no gap shows between the fin
            // and the round hull.
            Blade{out * (radius * 0.8f) + Vector3{0, 0, z}, out * (radius + span) + Vector3{0, 0, z - chord * 0.55f},
                  chord, chord * 0.45f, 0.06f}
                .AddTo(b, 0, 1, 0, 1, true);
        };
        fin(-half + 0.55f, look->fins, 0.5f);
        fin(half * 0.2f, look->fins * 0.6f, 0.32f);
    }
    return b.Finish(40);
}

}  // namespace Art
