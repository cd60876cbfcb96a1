#include "bench/Limits.h"
#include "tests/support/PrivateFolder.h"

#include <cstdio>

// Prints every benchmark with its limits. Ends with 1 when one has taken more than twice what it may, has failed, or
// names no limit.
namespace
{
class Table final : public benchmark::BenchmarkReporter
{
public:
    bool ReportContext(const Context&) override
    {
        std::printf("%-46s%14s%14s\n", "", "measured", "limit");
        return true;
    }

    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) Report(run);
        std::fflush(stdout);
    }

    bool Holds() const { return holds; }

private:
    void Report(const Run& run)
    {
        const std::string name =
            run.run_name.function_name + (run.run_name.args.empty() ? "" : "/" + run.run_name.args);
        if (run.error_occurred)
        {
            std::printf("%-46s  FAILED: %s\n", name.c_str(), run.error_message.c_str());
            holds = false;
            return;
        }

        // Whoever measures a part of the round by hand measures processor time, too.
        const bool isManual = run.run_name.time_type == "manual_time";
        const double perSecond = benchmark::GetTimeUnitMultiplier(run.time_unit);
        const double time = isManual ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime();
        const std::string unit = std::string(" ") + benchmark::GetTimeUnitString(run.time_unit);
        bool hasLimit = PrintRow(run, name, RoundTime, time, unit, perSecond);
        for (const auto& [what, counter] : run.counters)
            if (!what.ends_with(LimitMark)) hasLimit |= PrintRow(run, "    " + what, what, counter, "", 1);
        if (hasLimit) return;
        std::printf("%-46s  FAILED: it names no limit\n", name.c_str());
        holds = false;
    }

    // False for what may be any.
    bool PrintRow(const Run& run, const std::string& title, const std::string& what, double measured,
                  const std::string& unit, double factor)
    {
        const auto found = run.counters.find(what + LimitMark);
        std::printf("%-46s%14s", title.c_str(), (Text(measured) + unit).c_str());
        if (found == run.counters.end())
        {
            std::printf("\n");
            return false;
        }
        const double limit = found->second * factor;
        std::printf("%14s%s\n", (Text(limit) + unit).c_str(),
                    measured > 2 * limit ? "  FAILED"
                    : measured > limit   ? "  over"
                                         : "");
        holds &= measured <= 2 * limit;
        return true;
    }

    static std::string Text(double value)
    {
        char text[32];
        std::snprintf(text, sizeof text, value >= 1000 ? "%.0f" : "%.3g", value);
        return text;
    }

    bool holds = true;
};
}

int main(int count, char** texts)
{
    benchmark::Initialize(&count, texts);
    if (benchmark::ReportUnrecognizedArguments(count, texts)) return 2;
    // Or what is measured would store its settings where it was started.
    const Engine::PrivateFolder folder(Engine::PrivateFolder::InMemory);
    Table table;
    benchmark::RunSpecifiedBenchmarks(&table);
    return table.Holds() ? 0 : 1;
}
