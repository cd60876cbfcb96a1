#pragma once

#include <nlohmann/json.hpp>

namespace Online
{

// Keeps the order in which the fields were set, so that an answer reads like its record's table.
using Json = nlohmann::ordered_json;

}
