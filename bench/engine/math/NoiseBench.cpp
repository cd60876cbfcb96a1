#include "bench/Limits.h"
#include "engine/math/Noise.h"

namespace Engine
{
namespace
{
// About as many as a new colouring of the whole land takes.
void MillionNoiseSamples(benchmark::State& state)
{
    AtMost(state, 20ms);
    for (auto _ : state)
    {
        float sum = 0;
        for (int row = 0; row < 1000; ++row)
            for (int column = 0; column < 1000; ++column)
                sum += Noise(static_cast<float>(column) * 0.13f - 60, static_cast<float>(row) * 0.13f - 60);
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(MillionNoiseSamples)->Unit(benchmark::kMillisecond);
}
}
