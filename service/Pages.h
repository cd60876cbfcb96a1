#pragma once

#include "service/Call.h"

namespace Online
{

// A page of the service: one heading and content that is already safe to show.
Answer Page(const std::string& content, int status = 200);
Answer Page(const Refusal& refusal);

}
