/*
 * Walks once through compact JSON, copying keys and punctuation and replacing the values, so that
 * the result has the same shape but shares no value with the original. It expects no blanks
 * between the tokens and no escaped quotes within strings.
 */
#pragma once

#include <string>

namespace Vantreth
{
// Gives every number, text and switch of the text another value, each a different one.
inline std::string WithOtherValues(const std::string& text)
{
    std::string changed;
    std::string key;
    int count = 0;
    for (std::size_t at = 0; at < text.size();)
    {
        if (text[at] == '"')
        {
            const std::size_t end = text.find('"', at + 1);
            // A string followed by a colon is a key. It is remembered, because it decides how
            // large the number after it may become.
            if (text[end + 1] == ':')
            {
                key = text.substr(at, end + 1 - at);
                changed += key;
            }
            else changed += "\"text " + std::to_string(++count) + "\"";
            at = end + 1;
        }
        else if (const std::size_t end = text.find_first_of(",}]:{[", at); end > at)
        {
            const std::string value = text.substr(at, end - at);
            // These fields get values beyond 32 bits, so a reader that narrows them is noticed.
            // Any other third value, say 12, becomes 1003.
            const bool isLong = key.ends_with("Unix\"") || key == "\"SaveSequence\"";
            if (value == "false" || value == "true") changed += value == "true" ? "false" : "true";
            else changed += std::to_string((isLong ? 5'000'000'000 : 1000) + ++count);
            at = end;
        }
        else changed += text[at++];
    }
    return changed;
}
}
