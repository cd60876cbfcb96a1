/*
 * Reads commands from a descriptor and splits them into words, keeping no state besides the
 * descriptor's own position.
 */
#include "tests/drive/Script.h"

#include <stdexcept>
#include <unistd.h>

std::vector<std::string> SplitWords(const std::string& line)
{
    std::vector<std::string> words;
    bool isInside = false, isQuoted = false;
    for (std::size_t i = 0; i < line.size(); ++i)
    {
        const char c = line[i];
        const bool isBlank = c == ' ' || c == '\t' || c == '\r';
        if (isBlank && !isQuoted)
        {
            isInside = false;
            continue;
        }
        // A quotation mark begins a word too, so "" gives an empty word, and ab"c d" is the one
        // word abc d.
        if (!isInside) words.emplace_back();
        isInside = true;
        if (c == '"') isQuoted = !isQuoted;
        else if (c != '\\' || !isQuoted) words.back() += c;
        else if (++i < line.size()) words.back() += line[i] == 'n' ? '\n' : line[i];
    }
    if (isQuoted) throw std::runtime_error("a quotation mark is missing");
    return words;
}

std::optional<std::string> NextCommand(int descriptor)
{
    bool hasMore = true;
    while (hasMore)
    {
        std::string line;
        char c = 0;
        while ((hasMore = read(descriptor, &c, 1) == 1) && c != '\n') line += c;
        // At the end of the input the text read so far still counts, so a last command needs no
        // line feed. Blank lines and those starting with # are passed over.
        const std::size_t first = line.find_first_not_of(" \t\r");
        if (first != std::string::npos && line[first] != '#') return line;
    }
    return {};
}
