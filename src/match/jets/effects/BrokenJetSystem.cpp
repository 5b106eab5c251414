/*
 * Shows a destroyed jet as an explosion and four pieces that fly apart. On enabling, the
 * aircraft's mesh is split by position into nose, tail and wings, the pieces are set to their
 * places, an explosion is taken from a pool and random forces are applied. Each frame then moves
 * the whole wreck and ages the fire, until the finished event is raised. Disabling puts the pieces
 * back at rest, so the same wreck can be enabled again for another aircraft.
 */
#include "match/jets/effects/BrokenJetSystem.h"

#include <array>
#include <map>

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/ExplosionEffectData.h"
#include "match/jets/weapons/TemplatePoolCollection.h"

namespace Stratolance::Match {

using Engine::Mesh;
using Engine::Vector3;

const Engine::RegisterComponents<BrokenJetPiece, BrokenJetSystem> registered;

namespace {

/// An aircraft split into four pieces, each centred on its own origin.
struct Pieces {
    struct Piece {
        std::shared_ptr<Mesh> mesh = std::make_shared<Mesh>("Wreck");
        Vector3 place;
    };
    std::array<Piece, 4> all;

    // Gives each triangle as a whole to the piece in which its middle lies, so the cuts follow the
    // triangles' edges. Corners are copied and not shared, which spares a mapping from old to new
    // indices. The bounds of the whole mesh must be computed beforehand: with extents.x at 5, the
    // body reaches 1.5 to either side of x = 0.
    explicit Pieces(const Mesh& whole) {
        const float bodyWidth = whole.bounds.extents.x * 0.3f;
        for (size_t i = 0; i < whole.indices.size(); i += 3) {
            Vector3 middle;
            for (size_t corner = i; corner < i + 3; ++corner) middle += whole.vertices[whole.indices[corner]].position;
            // The value of Share is the index into the array, so its order and number must match
            // the four pieces.
            Mesh& mesh = *all[size_t(ShareOf(middle / 3, bodyWidth))].mesh;
            for (size_t corner = i; corner < i + 3; ++corner) {
                mesh.indices.push_back(uint32_t(mesh.vertices.size()));
                mesh.vertices.push_back(whole.vertices[whole.indices[corner]]);
            }
        }
        // The first bounds give the centre, which becomes the piece's place. The vertices then
        // move by it, so the bounds have to be computed again.
        for (Piece& piece : all) {
            piece.mesh->ComputeBounds();
            piece.place = piece.mesh->bounds.center;
            for (auto& vertex : piece.mesh->vertices) vertex.position -= piece.place;
            piece.mesh->ComputeBounds();
        }
    }
    static BrokenJetPiece::Share ShareOf(Vector3 place, float bodyWidth) {
        // The wings are tested first, so a triangle far out to the side belongs to a wing however
        // far forward or back it is.
        if (place.x < -bodyWidth) return BrokenJetPiece::Share::LeftWing;
        if (place.x > bodyWidth) return BrokenJetPiece::Share::RightWing;
        return place.z > 0 ? BrokenJetPiece::Share::Nose : BrokenJetPiece::Share::Tail;
    }
};
/// Pieces by mesh of the whole aircraft. Kept as long as the world exists.
const Engine::WorldLocal<std::map<std::shared_ptr<const Mesh>, Pieces>> knownPieces;

/// Returns a random vector between -range / 2 and range / 2 on each axis.
Vector3 AnyPush(Engine::Random& random, float range) {
    const float x = random.Value(), y = random.Value(), z = random.Value();
    return (Vector3{x, y, z} - Vector3::One * 0.5f) * range;
}

}  // namespace

// BrokenJetPiece

void BrokenJetPiece::OnCreate() {
    startingPosition = Owner().LocalPosition();
    startingRotation = Owner().LocalRotation();
    particleSystem = Owner().GetInChildren<Engine::ParticleSystem>(true);
    trail = Owner().GetInChildren<Engine::TrailRenderer>(true);
}

void BrokenJetPiece::Show(std::shared_ptr<const Mesh> mesh, Vector3 place,
                          const std::shared_ptr<Engine::Texture>& paint) {
    auto& renderer = *Get<Engine::MeshRenderer>();
    renderer.mesh = std::move(mesh);
    Engine::Block block;
    if (paint) block.Set("_BaseMap", paint);
    renderer.SetBlock(block);
    // Replaces the position remembered in OnCreate, so that Reset returns the piece to its place
    // in this aircraft.
    startingPosition = place;
    Owner().SetLocalPosition(place);
}

void BrokenJetPiece::Burn(float seconds) {
    // A piece that lacks either the trail or the particles is left alone.
    if (trail && particleSystem) trail->emitting = seconds < particleSystem->duration;
}

void BrokenJetPiece::Reset() {
    Owner().SetLocalPosition(startingPosition);
    Owner().SetLocalRotation(startingRotation);
    // Without this, the forces of the next explosion would add to the motion left over from the
    // last one.
    rigidbody->SetVelocity({});
    rigidbody->SetAngularVelocity({});
    if (particleSystem) particleSystem->Restart();
}

// BrokenJetSystem

void BrokenJetSystem::OnCreate() {
    pieces = Owner().GetAllInChildren<BrokenJetPiece>(true);
}

void BrokenJetSystem::ShowPieces() {
    if (!aircraft) return;
    // try_emplace splits the mesh only if it isn't in the map yet, so later wrecks of the same
    // aircraft share the finished pieces. The reference stays valid when others are added, as
    // std::map doesn't move its elements.
    const Pieces& shape = knownPieces->try_emplace(aircraft, *aircraft).first->second;
    for (BrokenJetPiece* piece : pieces) {
        const auto& [mesh, place] = shape.all[size_t(piece->GetShare())];
        piece->Show(mesh, place, aircraftPaint);
    }
}

void BrokenJetSystem::OnEnable() {
    ShowPieces();
    Explode();
    ThrowPieces();
}

void BrokenJetSystem::Explode() {
    constexpr float Small = 5, Normal = 15;
    AudioManager::SendAudioEvent(AudioEvents::SfxAirCraftExplosionSmall, Owner());
    AerialExplosion* explosion = TemplatePoolCollection::Current().AerialExplosion().GetRandom();
    // Without an explosion from the pool the wreck still throws its pieces and falls.
    if (!explosion) return;
    explosion->Owner().SetPosition(Owner().Position());
    explosion->Owner().SetLocalScale(Vector3::One * (isSmallExplosion ? Small : Normal));
    explosion->Owner().SetActive(true);
    explosion->Explosion(true);
}

void BrokenJetSystem::ThrowPieces() {
    const ExplosionEffectData& data = MatchConfigs().Explosion();
    for (BrokenJetPiece* piece : pieces) {
        piece->Owner().SetActive(!isSmallExplosion);
        // Drawn separately for each piece, so they scatter. A configured force of 200 gives -100
        // to 100 on each axis.
        const Vector3 force = AnyPush(GetWorld().Randoms(), data.ExplosionPiecesForce());
        const Vector3 torque = AnyPush(GetWorld().Randoms(), data.ExplosionPiecesTorque());
        piece->Rigidbody().AddForce(force);
        piece->Rigidbody().AddRelativeTorque(torque);
    }
}

void BrokenJetSystem::OnFrame() {
    constexpr float Fall = 100;
    const float seconds = GetWorld().Time().Delta();
    // The jet's vertical speed is ignored: the wreck sinks at a constant rate, about 500 in its
    // five seconds, and drifts on sideways with the jet's velocity.
    Owner().SetPosition(Owner().Position() + Vector3{velocity.x, -Fall, velocity.z} * seconds);
    explosionTimer += seconds;
    for (BrokenJetPiece* piece : pieces) piece->Burn(explosionTimer);
    // Raised again in each further frame until the component is disabled, which clears the timer.
    // It comes last, so a subscriber may disable the wreck from here without the rest of the frame
    // undoing the reset.
    if (explosionTimer > ExplosionDuration) explosionFinished();
}

void BrokenJetSystem::OnDisable() {
    explosionTimer = 0;
    for (BrokenJetPiece* piece : pieces) piece->Reset();
}

}  // namespace Stratolance::Match
