/*
 * Turns a pattern and its values into text. AppendFrom copies the plain stretches and hands the
 * format inside each pair of brackets to AppendTo, which chooses by the value's kind. Whole
 * numbers with a point in their format cross over to AppendReal, and its formats other than the
 * empty one end in Decimals. Results are appended, so what the string held before stays in front.
 */
#include "engine/text/Format.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine
{
namespace
{
std::string Digits(std::uint64_t value, int base = 10)
{
    char digits[64];
    return {digits, std::to_chars(digits, digits + sizeof digits, value, base).ptr};
}

std::string PaddedTo(std::size_t length, std::string digits)
{
    if (digits.size() < length) digits.insert(0, length - digits.size(), '0');
    return digits;
}

// Walks from the right, so a new comma never shifts the places still to come: 1234567 gets one at
// 4, then at 1, and becomes 1,234,567.
std::string Grouped(std::string digits)
{
    for (int i = static_cast<int>(digits.size()) - 3; i > 0; i -= 3) digits.insert(static_cast<std::size_t>(i), 1, ',');
    return digits;
}
}

std::string Decimals(double value, int count)
{
    if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    count = std::clamp(count, 0, 6);
    long double factor = 1;
    for (int i = 0; i < count; ++i) factor *= 10;
    // The longer type holds the product exactly, so a half is a half only if the value really was one.
    const long double scaled = std::round(std::abs(static_cast<long double>(value)) * factor);
    // Below this the rounded number surely fits into 64 bits. Above it the library writes the
    // value; the buffer has room for the 309 digits of the largest double.
    if (scaled >= 1e18L)
    {
        char digits[400];
        return {digits, std::to_chars(digits, digits + sizeof digits, value, std::chars_format::fixed, count).ptr};
    }

    // One digit must stand before the point: 0.05 with two decimals is scaled to 5, padded to 005
    // and becomes 0.05.
    std::string digits = PaddedTo(static_cast<std::size_t>(count) + 1, Digits(static_cast<std::uint64_t>(scaled)));
    if (count > 0) digits.insert(digits.size() - static_cast<std::size_t>(count), 1, '.');
    // What rounds to zero loses its minus: -0.04 with one decimal is 0.0.
    return value < 0 && scaled > 0 ? "-" + digits : digits;
}

void FormatValue::AppendWhole(std::string& result, std::string_view format) const
{
    if (const std::size_t bar = format.find('|'); bar != std::string_view::npos)
    {
        result += whole == 1 ? format.substr(0, bar) : format.substr(bar + 1);
        return;
    }
    const bool isHex = format.starts_with('x');
    if (isHex)
    {
        // A negative value was widened to 64 bits with its sign, so a four-byte -1 is cut back to
        // ffffffff. Eight bytes need their own case, since a shift by 64 is undefined.
        const std::uint64_t mask = bytes >= 8 ? ~std::uint64_t(0) : (std::uint64_t(1) << (bytes * 8)) - 1;
        std::size_t length = 0;
        std::from_chars(format.data() + 1, format.data() + format.size(), length);
        result += PaddedTo(length, Digits(whole & mask, 16));
        return;
    }
    if (format.find('.') != std::string_view::npos) return AppendReal(result, format);

    if (isNegative) result += '-';
    // Subtracting without a sign gives the right digits even for the smallest 64-bit number.
    const std::string digits = Digits(isNegative ? 0 - whole : whole);
    result += format == "N0" ? Grouped(digits) : PaddedTo(format.size(), digits);
}

void FormatValue::AppendReal(std::string& result, std::string_view format) const
{
    const double value = kind == Kind::Real ? real
                         : isNegative       ? static_cast<double>(static_cast<std::int64_t>(whole))
                                            : static_cast<double>(whole);
    if (format.empty())
    {
        char digits[400];
        // Written as a double, a float of 0.1 would show the digits of its rounding error.
        const auto end = isSingle ? std::to_chars(digits, digits + sizeof digits, static_cast<float>(value)).ptr
                                  : std::to_chars(digits, digits + sizeof digits, value).ptr;
        result.append(digits, end);
        return;
    }
    if (format == "N0")
    {
        std::string digits = Decimals(std::abs(value), 0);
        const bool isZero = digits == "0";
        result += (value < 0 && !isZero ? "-" : "") + Grouped(std::move(digits));
        return;
    }
    const std::size_t point = format.find('.');
    const std::size_t before = std::min(point, format.size());
    const int decimals = point == std::string_view::npos ? 0 : static_cast<int>(format.size() - point - 1);
    std::string digits = Decimals(value, decimals);
    const bool hasSign = digits.starts_with('-');
    // The zeros belong behind the minus: -3.14 with 00.0 is padded from 3.1 to 03.1 and ends as
    // -03.1.
    if (hasSign) digits.erase(0, 1);
    const std::size_t length = before + (decimals > 0 ? static_cast<std::size_t>(decimals) + 1 : 0);
    result += (hasSign ? "-" : "") + PaddedTo(length, std::move(digits));
}

void FormatValue::AppendTo(std::string& result, std::string_view format) const
{
    switch (kind)
    {
    case Kind::Text: result += text; return;
    case Kind::Whole: return AppendWhole(result, format);
    case Kind::Real: return AppendReal(result, format);
    case Kind::Color:
        result += "RGBA(" + Decimals(color.R, 3) + ", " + Decimals(color.G, 3) + ", " + Decimals(color.B, 3) + ", " +
                  Decimals(color.A, 3) + ")";
        return;
    }
}

// Relies on the check in Pattern: each opening bracket has one digit behind it and a closing
// bracket. Values are not searched for brackets. In {0:00} the format starts three behind the
// bracket.
void AppendFrom(std::string& result, std::string_view pattern, const FormatValue* values, std::size_t count)
{
    for (;;)
    {
        const std::size_t place = pattern.find('{');
        result += pattern.substr(0, place);
        if (place == std::string_view::npos) return;

        const std::size_t end = pattern.find('}', place);
        const std::size_t index = static_cast<std::size_t>(pattern[place + 1] - '0');
        const std::string_view format =
            end > place + 3 ? pattern.substr(place + 3, end - place - 3) : std::string_view();
        if (index < count) values[index].AppendTo(result, format);
        else LogError("A text has no value for its place " + std::to_string(index) + ".");
        pattern.remove_prefix(end + 1);
    }
}
}
