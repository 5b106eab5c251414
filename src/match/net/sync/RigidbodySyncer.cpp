/*
 * Sends and applies the position, rotation, velocities and mass of a rigid body. OnSerialize
 * serves both directions: it copies each value from the body, lets Process write or overwrite the
 * copy, and stores it back when reading. A spawn carries everything, later updates just the parts
 * switched on. OnReceivedSync can then move the body forward to make up for the delay.
 */
#include "match/net/sync/RigidbodySyncer.h"

#include "engine/physics/Physics.h"

namespace SyncKit {

using Engine::Vector3;

const Engine::RegisterComponents<RigidbodySyncer> registered;

void RigidbodySyncer::OnCreate() {
    // A body that is already assigned, perhaps on another entity, is kept.
    if (!rigidbody) rigidbody = Get<Engine::RigidBody>();
}

void RigidbodySyncer::OnStartOnline() {
    // With all four switches off, later updates would be empty, so automatic sending doesn't
    // start.
    if (periodicPositionSync || periodicRotationSync || periodicVelocitySync || periodicAngularVelocitySync) {
        StartAutoSync();
    }
}

void RigidbodySyncer::OnSerialize(Scheme& scheme, bool isSpawning, uint64_t, std::optional<SyncFilter>&) {
    BeginCorrection(scheme);
    Engine::RigidBody& body = *rigidbody;
    const bool reading = scheme.IsReading();
    // The stream doesn't say which parts it holds. Sender and receiver therefore need the same
    // switches and compression, or the reader would take one value for another.
    if (isSpawning || periodicPositionSync) {
        Vector3 position = body.Owner().Position();
        Process(positionCompression, scheme, position);
        if (reading) body.Owner().SetPosition(position);
        // The body may belong to another entity, so a spawn places this component's entity as
        // well.
        if (reading && isSpawning) Owner().SetPosition(position);
    }
    if (isSpawning || periodicRotationSync) {
        Engine::Quaternion rotation = body.Owner().Rotation();
        Process(rotationCompression, scheme, rotation);
        if (reading) body.Owner().SetRotation(rotation);
        if (reading && isSpawning) Owner().SetRotation(rotation);
    }
    if (isSpawning || periodicVelocitySync) {
        Vector3 velocity = body.Velocity();
        Process(velocityCompresion, scheme, velocity);
        if (reading) body.SetVelocity(velocity);
    }
    if (isSpawning || periodicAngularVelocitySync) {
        Vector3 velocity = body.AngularVelocity();
        Process(angularVelocityCompresion, scheme, velocity);
        if (reading) body.SetAngularVelocity(velocity);
    }
    if (isSpawning) {
        float mass = body.Mass();
        scheme.Set(mass);
        // Unlike the vectors, the mass isn't checked by Process. It is read in any case, to keep
        // the stream in step, but NaN or infinity leaves the body's mass as it was.
        if (reading && std::isfinite(mass)) body.SetMass(mass);
    }
}

void RigidbodySyncer::OnReceivedSync(float delay) {
    // Runs before the base class, which thus finds the body already moved.
    if (extrapolatedPrediction) Extrapolate(delay);
    AutoSyncer::OnReceivedSync(delay);
}

void RigidbodySyncer::Extrapolate(float delay) {
    Engine::RigidBody& body = *rigidbody;
    const Vector3 velocity = body.Velocity(), direction = Normalized(velocity);
    Engine::RayHit hit;
    const bool blocked = body.SweepTest(direction, Length(velocity) * delay, hit);
    // At speed 10 and a delay of 0.1 s the body moves by 1. If the sweep hits something at 0.6, it
    // moves by just 0.3, half the free distance, and so stays clear of the obstacle.
    const Vector3 way = blocked ? direction * (hit.distance / 2) : velocity * delay;
    body.Owner().SetPosition(body.Owner().Position() + way);
    if (periodicAngularVelocitySync) {
        body.AddRelativeTorque(body.AngularVelocity() * delay, Engine::ForceMode::VelocityChange);
    }
}

void RigidbodySyncer::Describe(Engine::Fields& fields) {
    AutoSyncer::Describe(fields);
    fields("periodicPositionSync", periodicPositionSync)("periodicRotationSync", periodicRotationSync)(
        "periodicVelocitySync", periodicVelocitySync)("periodicAngularVelocitySync", periodicAngularVelocitySync)(
        "positionCompression", positionCompression)("rotationCompression", rotationCompression)(
        "velocityCompresion", velocityCompresion)("angularVelocityCompresion", angularVelocityCompresion)(
        "rigidbody", rigidbody)("extrapolatedPrediction", extrapolatedPrediction);
}

}  // namespace SyncKit
