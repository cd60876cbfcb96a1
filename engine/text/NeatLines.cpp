#include "engine/text/NeatLines.h"

#include <algorithm>

namespace Engine
{
namespace
{
// What a line's end costs, beside the square of the share that stays empty.
constexpr float BehindASentence = 0.2f;
constexpr float BehindAWord = 0.25f;
constexpr float BesideANumber = 0.4f;
// The last line may be shorter than the others, down to this share of the width.
constexpr float ShortestLastLine = 0.4f;
constexpr float TooShortLastLine = 4;

constexpr float Impossible = std::numeric_limits<float>::max();

struct Word
{
    std::size_t Begin;
    std::size_t End;
    // The pen before and behind it.
    float Left;
    float Right;
    // A mark between two items of a list.
    bool IsParting = false;
};

float CostBetween(char last, char next)
{
    const auto isOneOf = [](std::string_view all, char letter) { return all.find(letter) != std::string_view::npos; };
    if (isOneOf("0123456789", last)) return BesideANumber;
    if (isOneOf(".;:!?", last)) return BehindASentence;
    return isOneOf("0123456789+-/&", next) ? BesideANumber : BehindAWord;
}

bool IsParting(std::string_view text, const Word& word)
{
    const std::string_view mark = text.substr(word.Begin, word.End - word.Begin);
    if (mark == "•" || mark == "|" || mark == "·") return true;
    // Between single blanks it belongs to a sentence or name.
    return mark == "-" && word.Begin >= 2 && text.substr(word.Begin - 2, 2) == "  " && text.substr(word.End, 2) == "  ";
}

std::vector<Word> WordsOf(std::string_view text, std::size_t begin, std::size_t end, const FontFace& face, float size)
{
    std::vector<Word> words;
    float pen = 0;
    while (begin < end)
    {
        // Blanks before the first word belong to it.
        const std::size_t first = text.find_first_not_of(' ', begin);
        if (first >= end) break;
        const std::size_t last = std::min(text.find(' ', first), end);
        if (!words.empty()) pen += WidthOf(text.substr(begin, first - begin), face, size), begin = first;
        Word word{begin, last, pen, pen + WidthOf(text.substr(begin, last - begin), face, size)};
        word.IsParting = IsParting(text, word);
        words.push_back(word);
        pen = word.Right;
        begin = last;
    }
    return words;
}

// One paragraph, from its first line to the one behind its last.
class Paragraph
{
public:
    Paragraph(std::string_view text, std::vector<Word> words, float width, bool isCentred)
        // What fits exactly must not break because of the last bit.
        : text(text), words(std::move(words)), width(width + 0.01f), isCentred(isCentred)
    {}

    // The words with which the lines begin, and the number of words; nothing if they don't fit.
    std::vector<std::size_t> Begins(std::size_t lineCount) const
    {
        const std::size_t count = words.size();
        std::vector<float> costs(count + 1, Impossible);
        costs[0] = 0;
        std::vector<std::vector<std::size_t>> froms;
        for (std::size_t line = 0; line < lineCount; ++line)
        {
            std::vector<float> next(count + 1, Impossible);
            std::vector<std::size_t>& from = froms.emplace_back(count + 1, 0);
            for (std::size_t end = 1; end <= count; ++end)
                for (std::size_t begin = end; begin-- > 0;)
                {
                    if (WidthOfLine(begin, end) > width) break;
                    if (costs[begin] == Impossible) continue;
                    const float cost = costs[begin] + CostOf(begin, end);
                    if (cost < next[end]) next[end] = cost, from[end] = begin;
                }
            costs = std::move(next);
        }
        if (costs[count] == Impossible) return {};

        std::vector<std::size_t> begins{count};
        for (std::size_t line = lineCount; line-- > 0;) begins.push_back(froms[line][begins.back()]);
        std::ranges::reverse(begins);
        return begins;
    }

    TextLine Line(std::size_t begin, std::size_t end) const
    {
        return {static_cast<std::uint32_t>(words[begin].Begin), static_cast<std::uint32_t>(LastOf(begin, end).End),
                WidthOfLine(begin, end)};
    }

private:
    // A mark at the end of a line is not drawn.
    const Word& LastOf(std::size_t begin, std::size_t end) const
    {
        return words[end - 1].IsParting && end < words.size() && end - begin > 1 ? words[end - 2] : words[end - 1];
    }

    float WidthOfLine(std::size_t begin, std::size_t end) const { return LastOf(begin, end).Right - words[begin].Left; }

    float CostOf(std::size_t begin, std::size_t end) const
    {
        if (begin > 0 && words[begin].IsParting) return Impossible / 4;
        const float share = WidthOfLine(begin, end) / width;
        const bool isLast = end == words.size();
        if (isLast && !isCentred)
        {
            const float missing = std::max(0.0f, ShortestLastLine - share);
            return TooShortLastLine * missing * missing;
        }
        const float empty = (1 - share) * (1 - share);
        if (isLast || words[end - 1].IsParting) return empty;
        return empty + CostBetween(text[words[end - 1].End - 1], text[words[end].Begin]);
    }

    std::string_view text;
    std::vector<Word> words;
    float width;
    bool isCentred;
};
}

void MakeNeat(std::vector<TextLine>& lines, std::string_view text, const FontFace& face, float size, float width,
              bool isCentred)
{
    for (std::size_t first = 0, end; first < lines.size(); first = end)
    {
        end = first + 1;
        while (end < lines.size() && text[lines[end].Begin - 1] != '\n') ++end;
        if (end - first < 2) continue;

        const Paragraph paragraph(text, WordsOf(text, lines[first].Begin, lines[end - 1].End, face, size), width,
                                  isCentred);
        const std::vector<std::size_t> begins = paragraph.Begins(end - first);
        for (std::size_t line = 0; line + 1 < begins.size(); ++line)
            lines[first + line] = paragraph.Line(begins[line], begins[line + 1]);
    }
}
}
