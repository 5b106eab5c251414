/*
 * Times the conversions of one large login reply: encoding, decoding, comparing, and writing and
 * reading JSON. Each benchmark gets its input from MakeLoginReply before its timed loop, so
 * building the reply isn't measured. DoNotOptimize keeps the compiler from dropping results that
 * nothing else uses.
 */
#include <benchmark/benchmark.h>

#include "protocol/Message.h"
#include "protocol/account_match/authenticate.pb.h"

namespace {

/// Returns the login reply of a veteran, with hundreds of entries in every map and list.
protos::AuthenticateResponse MakeLoginReply() {
    protos::AuthenticateResponse reply;
    reply.set_player_id("0b6a6e0c-6a52-4b0e-9a43-3f3b7c4d2a11");
    for (int i = 0; i < 400; ++i) {
        // 7919 and 400 share no factor, so the 400 ids are all different but come out of order: i
        // = 1 gives item_319 and i = 2 gives item_238.
        const std::string id = "item_" + std::to_string(i * 7919 % 400);
        Protocol::Set(*reply.mutable_player_onboarding(), id, i);
        // The cast has to come before the shift, because the values need more than 32 bits: i = 1
        // gives 8,589,934,592.
        Protocol::Set(*reply.mutable_player_currencies(), id, int64_t(i) << 33);
        Protocol::Set(*reply.mutable_combat_trial_save(), id, i % 3);
        reply.add_decals()->set_id(id);
        reply.add_consumables()->set_amount(i);
        auto& aircraft = *reply.add_aircrafts();
        aircraft.set_aircraft_id(id);
        for (const char* part : {"cockpit", "fuselage", "turbo", "weapons", "wings"}) {
            Protocol::Set(*aircraft.mutable_upgrades(), part, i % 20);
        }
    }
    return reply;
}

void Encode(benchmark::State& state) {
    const auto reply = MakeLoginReply();
    for (auto _ : state) benchmark::DoNotOptimize(Protocol::Encode(reply));
    state.counters["bytes"] = double(Protocol::Encode(reply).size());
}
BENCHMARK(Encode);

void Decode(benchmark::State& state) {
    const std::string bytes = Protocol::Encode(MakeLoginReply());
    for (auto _ : state) benchmark::DoNotOptimize(Protocol::Decode<protos::AuthenticateResponse>(bytes));
}
BENCHMARK(Decode);

void CompareEqual(benchmark::State& state) {
    const auto reply = MakeLoginReply();
    const auto same = reply;
    for (auto _ : state) benchmark::DoNotOptimize(Protocol::Equal(reply, same));
}
BENCHMARK(CompareEqual);

void WriteJson(benchmark::State& state) {
    const auto reply = MakeLoginReply();
    for (auto _ : state) benchmark::DoNotOptimize(Protocol::ToJson(reply));
}
BENCHMARK(WriteJson);

void ReadJson(benchmark::State& state) {
    const std::string json = Protocol::ToJson(MakeLoginReply());
    for (auto _ : state) {
        // A new message in each pass keeps the entries of the pass before out of this one. Its
        // construction is part of the measured time.
        protos::AuthenticateResponse reply;
        if (!Protocol::FromJson(json, reply)) state.SkipWithError("The reply's own JSON is refused");
        benchmark::DoNotOptimize(reply);
    }
}
BENCHMARK(ReadJson);

}  // namespace
