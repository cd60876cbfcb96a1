#pragma once

#include <string>
#include <string_view>

// Small secrets by name, such as a remembered session: encrypted at rest by the platform's secret service, in no file
// and no log of ours. Where there is no such service they live in memory only and are gone with the program.
//
// Each private data folder has its own.
namespace Engine
{
class Credentials
{
public:
    // Empty if there is none.
    static std::string Get(std::string_view name);
    static void Set(std::string_view name, std::string_view value);
    static void Delete(std::string_view name);
    // Whether what is set now is still there after a new start, as far as the last answer tells. Asks for nothing: the
    // service may want a password each time.
    static bool AreKept();
};
}
