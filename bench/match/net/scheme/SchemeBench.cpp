/*
 * Times the serializer alone, in memory, for two kinds of records. Encode writes the same record
 * again and again with one writer, while Decode reads bytes that were written once before the
 * measurement.
 */
#include "match/net/scheme/Scheme.h"
#include "support/Allocations.h"

using namespace SchemeSerialization;

namespace {

/// Resembles the state of a jet that match servers send, in size and field types.
struct JetState {
    Engine::Quaternion rotation = Engine::Quaternion::Euler({10, 200, 45});
    Engine::Vector3 position{1200, 340, -5100}, velocity{80, -3, 210}, targetPosition{900, 300, -4000};
    bool shooting = true;

    // The same list serves writing and reading, so its order determines the layout of the bytes.
    void OnSerialize(Scheme& scheme) { scheme.SetAll(rotation, position, velocity, targetPosition, shooting); }
};

/// Resembles the input of a player for one tick, in size and field types.
struct Input {
    uint8_t inputScheme = 2;
    Engine::Vector3 rotation{0.1f, 0.2f, 0.3f};
    Engine::Vector2 steerDirection{0.5f, -0.5f};
    bool steerActive = true, braking = false;
    float thrust = 0.5f;
    Engine::Vector3 targetPosition{900, 300, -4000};
    int32_t targetId = -1;
    bool shooting = true;

    void OnSerialize(Scheme& scheme) {
        scheme.SetAll(inputScheme, rotation, steerDirection, steerActive, braking, thrust, targetPosition, targetId,
                      shooting);
    }
};

template <class T>
void Encode(benchmark::State& state) {
    SchemeWriter writer;
    T record;
    // Making the record opaque to the compiler keeps it from computing the bytes in advance from
    // the constant defaults. Clear drops the previous record, otherwise the output would grow with
    // each pass.
    Run(state, [&] {
        benchmark::DoNotOptimize(record);
        writer.Clear();
        writer.Write(record);
        benchmark::DoNotOptimize(writer.Bytes().data());
        benchmark::ClobberMemory();
    });
}
BENCHMARK(Encode<JetState>);
BENCHMARK(Encode<Input>);

template <class T>
void Decode(benchmark::State& state) {
    SchemeWriter writer;
    writer.Write(T());
    std::string bytes = writer.ToBinary();
    // The compiler has to assume that the bytes changed since the last pass, so it can't reuse an
    // earlier result.
    Run(state, [&] {
        benchmark::DoNotOptimize(bytes.data());
        benchmark::ClobberMemory();
        T record = SchemeReader(bytes).Read<T>();
        benchmark::DoNotOptimize(record);
    });
}
BENCHMARK(Decode<JetState>);
BENCHMARK(Decode<Input>);

}  // namespace
