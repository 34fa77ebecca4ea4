/*
 * Fills placeholders such as "{0,8:N2}" with arguments, each written by its kind. AppendFormat()
 * copies the plain text and hands placeholders to AppendPlaceholder(), which reads index, width
 * and format through the shared Reader, lets FormatArg::AppendTo() write at the end of the output
 * and then pads. Most number formats work on a Decimal, so that rounding happens on decimal
 * digits. Custom patterns of numbers, spans and dates all go through WalkPattern(). Faulty texts
 * throw FormatError: AppendFormat() takes back what it wrote and passes the error on,
 * FormatForeign() logs it and returns the pattern unfilled.
 */
#include "engine/text/Format.h"

#include <charconv>

#include "engine/core/Log.h"

namespace Engine {

namespace {

using namespace std::chrono;

[[noreturn]] void Fail(std::string_view reason, std::string_view text) {
    throw FormatError(std::string(reason).append(": \"").append(text).append("\""));
}

// The value 0.DIGITS * 10^Point, rounded by its decimal digits and without zeros at the end.
struct Decimal {
    // Room for the 20 digits of the largest uint64_t; reals bring 15 at most.
    char Digits[24];
    int Count = 0;
    // Where the decimal point stands, counted from the first digit: 1500 is "15" with Point 4,
    // 0.00123 is "123" with Point -2. Zero has no digits, Point 0 and no sign.
    int Point = 0;
    bool Negative = false;

    Decimal(uint64_t magnitude, bool negative) : Negative(negative) {
        Count = Point = int(std::to_chars(Digits, std::end(Digits), magnitude).ptr - Digits);
        Trim();
    }
    // Lets to_chars round to the significant digits and takes its text apart: 1234.5 with 7 of
    // them gives "1.234500e+03", hence the digits 1234500, of which Trim() leaves 12345.
    Decimal(double value, int significant) : Negative(std::signbit(value)) {
        char text[40];
        const char* end = std::to_chars(text, std::end(text), std::fabs(value), std::chars_format::scientific,
                                        significant - 1)
                              .ptr;
        const char* exponent = std::find(text, const_cast<char*>(end), 'e');
        for (const char* c = text; c != exponent; ++c)
            if (*c != '.') Digits[Count++] = *c;
        // from_chars takes a minus but no plus, so a plus is skipped together with the 'e'.
        std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, Point);
        // Scientific notation has one digit before the point, this form has none: the exponent 3
        // becomes Point 4.
        ++Point;
        Trim();
    }

    // Rounds halves away from zero. 0.996 to two decimals keeps "99" and goes up: both nines fall
    // away, a single 1 takes their place and Point grows by one, which makes it 1.
    void Round(int decimals) {
        // How many digits stay. At 0 the first digit dropped still decides, so 0.5 becomes 1
        // without decimals; below 0 the number is too small to round up, as with 0.05.
        const int keep = Point + decimals;
        if (keep >= Count) return;
        const bool up = keep >= 0 && Digits[keep] >= '5';
        Count = std::max(keep, 0);
        if (up) {
            while (Count && Digits[Count - 1] == '9') --Count;
            if (Count) {
                ++Digits[Count - 1];
            } else {
                Digits[Count++] = '1';
                ++Point;
            }
        }
        Trim();
    }
    void Trim() {
        while (Count && Digits[Count - 1] == '0') --Count;
        // Also clears the sign, so that -0.4 rounded to no decimals comes out as "0" and not as
        // "-0".
        if (!Count || Digits[0] == '0') Count = Point = 0, Negative = false;
    }
    // Counted from the first digit; zero outside.
    char At(int index) const { return index >= 0 && index < Count ? Digits[index] : '0'; }
    int Decimals() const { return std::max(0, Count - Point); }
};

// The width is a minimum: longer values keep all their digits, and a width of zero or less, such
// as the -1 of a missing precision, adds nothing.
void AppendPadded(std::string& out, uint64_t value, int width) {
    char text[24];
    const char* end = std::to_chars(text, std::end(text), value).ptr;
    out.append(std::max<int>(0, width - int(end - text)), '0').append(text, end - text);
}

void AppendFixed(std::string& out, Decimal number, int decimals, const Culture& culture, bool grouped) {
    number.Round(decimals);
    if (number.Negative) out += '-';
    // The place counts from the decimal point to the left, 1 for the ones. Starting at 1 or higher
    // gives numbers below one their leading zero; At() fills in places without a digit.
    for (int place = std::max(number.Point, 1); place > 0; --place) {
        out += number.At(number.Point - place);
        // Places 4, 7, 10 and so on end a group: 1234567 gets separators after the 1 and the 4.
        if (grouped && place > 1 && place % 3 == 1) out += culture.group;
    }
    if (decimals) out += culture.decimal;
    for (int i = 0; i < decimals; ++i) out += number.At(number.Point + i);
}

void AppendGeneral(std::string& out, const Decimal& number, int significant, const Culture& culture) {
    const int exponent = number.Point - 1;
    // Plain notation for 0.0001 up to as many whole digits as are significant. With 7 of them
    // 1234567 stays as it is, 12345678 becomes "1.234568E+07" and 0.00001 becomes "1E-05".
    if (!number.Count || (exponent > -5 && exponent < significant))
        return AppendFixed(out, number, number.Decimals(), culture, false);
    if (number.Negative) out += '-';
    out += number.Digits[0];
    if (number.Count > 1) out.append(culture.decimal).append(number.Digits + 1, number.Count - 1);
    out += exponent < 0 ? "E-" : "E+";
    AppendPadded(out, std::abs(exponent), 2);
}

// Walks a custom pattern: quoted and escaped text goes out as it is, the rest to `symbol`, which gets each
// character and how often it stands in a row, and tells how many of them it used.
template <class Symbol>
void WalkPattern(std::string& out, std::string_view pattern, Symbol&& symbol) {
    // `symbol` must report at least 1, or the walk never ends. When it uses less than the run, it
    // is called again with the rest.
    for (size_t i = 0; i < pattern.size();) {
        const char c = pattern[i];
        if (c == '\'' || c == '"') {
            // A quote that is never closed reaches to the end of the pattern.
            const size_t end = std::min(pattern.find(c, i + 1), pattern.size());
            out += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
        } else if (c == '\\') {
            if (i + 1 < pattern.size()) out += pattern[i + 1];
            i += 2;
        } else {
            const size_t run = std::min(pattern.find_first_not_of(c, i), pattern.size()) - i;
            i += symbol(c, int(run));
        }
    }
}

// "0.00", "#,##0.#", "0%", "+0;-0;none"
void AppendCustom(std::string& out, Decimal number, std::string_view pattern, const Culture& culture) {
    // Takes the quoted text while a section is only measured, since WalkPattern() has to write it
    // somewhere.
    std::string ignored;
    struct Section {
        std::string_view Text;
        // Places and Decimals count the digit placeholders before and after the point, the Min
        // values those that show a zero if there is no digit. Scale is the power of ten to
        // multiply by. "#,##0.0#" gives 4, 1, 2 and 1.
        int Places = 0, MinPlaces = 0, Decimals = 0, MinDecimals = 0, Scale = 0;
        bool Grouped = false;
    };
    auto read = [&](std::string_view text) {
        Section section{text};
        bool fraction = false;
        int commas = 0;
        WalkPattern(ignored, text, [&](char c, int) {
            if (c == '0' || c == '#') {
                if (fraction) {
                    ++section.Decimals;
                    if (c == '0') section.MinDecimals = section.Decimals;
                } else {
                    // A comma groups only if it has placeholders on both sides. Those still
                    // counted at the end stand behind the last whole place and scale instead.
                    section.Grouped |= commas > 0 && section.Places > 0;
                    commas = 0;
                    ++section.Places;
                    // From the first 0 on, later # places count as well, because a zero may not
                    // leave a gap after it: "0##" has three.
                    if (c == '0' || section.MinPlaces) ++section.MinPlaces;
                }
            } else if (c == '.') {
                fraction = true;
            } else if (c == ',' && !fraction) {
                ++commas;
            } else if (c == '%') {
                section.Scale += 2;
            }
            return 1;
        });
        // Each comma left over divides by a thousand, so "0,,"  shows 2500000 as 3.
        if (section.Places) section.Scale -= 3 * commas;
        return section;
    };
    std::string_view parts[3];
    size_t count = 0;
    for (size_t start = 0; count < 3 && start <= pattern.size(); ++count) {
        size_t end = start;
        // A semicolon inside quotes or after a backslash belongs to the text and separates
        // nothing.
        for (char quote = 0; end < pattern.size() && (quote || pattern[end] != ';'); ++end) {
            if (pattern[end] == '\\')
                ++end;
            else if (quote ? pattern[end] == quote : pattern[end] == '\'' || pattern[end] == '"')
                quote = quote ? 0 : pattern[end];
        }
        // A backslash as the last character moves the end one past the pattern.
        end = std::min(end, pattern.size());
        parts[count] = pattern.substr(start, end - start);
        start = end + 1;
    }

    // A section for negative numbers writes its own sign. If it is missing or empty, the first one
    // serves, with a minus in front.
    const bool ownSign = number.Negative && count > 1 && !parts[1].empty();
    Section section = read(parts[ownSign]);
    // Zero keeps Point 0, which the other methods expect of it.
    if (number.Count) number.Point += section.Scale;
    number.Round(section.Decimals);
    // Decided after scaling and rounding, so that 0.001 in "0.00;-0.00;none" shows as "none".
    if (!number.Count && count > 2 && !parts[2].empty()) section = read(parts[2]);

    if (number.Negative && !ownSign) out += '-';
    const int whole = std::max(number.Point, 0), decimals = std::max(number.Decimals(), section.MinDecimals);
    // Starts at the highest place that either the number or the pattern has, so digits beyond the
    // placeholders are not lost.
    int place = std::max(section.Places, whole);
    // Writes the whole digits not yet written, down to the place after `last`. In "#,##0" the
    // first # stands for place 4, so for 1234567 it writes "1,234," and the other three write
    // "567".
    auto appendPlacesDownTo = [&](int last) {
        for (; place > last; --place) {
            // A # without a digit to show leaves nothing, not even a group separator.
            if (place > whole && place > section.MinPlaces) continue;
            out += number.At(number.Point - place);
            if (section.Grouped && place > 1 && place % 3 == 1) out += culture.group;
        }
    };
    bool fraction = false;
    int left = section.Places, decimal = 0;
    WalkPattern(out, section.Text, [&](char c, int) {
        if (c == '0' || c == '#') {
            if (!fraction)
                appendPlacesDownTo(--left);
            else if (decimal < decimals)
                out += number.At(number.Point + decimal++);
        } else if (c == '.') {
            if (!fraction) {
                // Whole digits still open come before the point, as in ".00", which has no
                // placeholder for them: 12.5 gives "12.50".
                appendPlacesDownTo(0);
                // Without decimals to show the separator goes too: 5 in "#.##" is "5".
                if (decimals) out += culture.decimal;
            }
            fraction = true;
        } else if (c != ',') {
            out += c;
        }
        return 1;
    });
}

struct Standard {
    char Letter = 0;
    // Negative when the format names none; each letter then has its own default.
    int Precision = -1;
};

// "N0", "D2", "X": a letter and up to two digits.
Standard ReadStandard(std::string_view format) {
    if (format.empty() || format.size() > 3 || !std::isalpha(uint8_t(format[0]))) return {};
    Standard standard{format[0]};
    if (format.size() == 1) return standard;
    const char* end = format.data() + format.size();
    return std::from_chars(format.data() + 1, end, standard.Precision).ptr == end ? standard : Standard{};
}

void AppendNumber(std::string& out, const Decimal& number, int significant, std::string_view format,
                  const Culture& culture) {
    const Standard standard = ReadStandard(format);
    const int decimals = standard.Precision < 0 ? 2 : standard.Precision;
    switch (standard.Letter) {
        case 0:
            return AppendCustom(out, number, format, culture);
        case 'N':
        case 'n':
            return AppendFixed(out, number, decimals, culture, true);
        case 'F':
        case 'f':
            return AppendFixed(out, number, decimals, culture, false);
        case 'P':
        case 'p': {
            Decimal percent = number;
            // A hundredfold by moving the point, which leaves the digits exact: 0.125 has Point 0,
            // then 2, and reads 12.5.
            if (percent.Count) percent.Point += 2;
            AppendFixed(out, percent, decimals, culture, true);
            out += culture.percent;
            return;
        }
        case 'G':
        case 'g': {
            Decimal rounded = number;
            // Turns significant digits into decimals for Round(). G3 of 1234.5, with Point 4,
            // rounds to -1 decimals, which leaves 1230, and then shows "1.23E+03". G0 counts as G.
            if (standard.Precision > 0) rounded.Round((significant = standard.Precision) - rounded.Point);
            return AppendGeneral(out, rounded, significant, culture);
        }
        default:
            Fail("No such number format", format);
    }
}

void AppendInteger(std::string& out, int64_t value, int bytes, bool isSigned, std::string_view format,
                   const Culture& culture) {
    const bool negative = isSigned && value < 0;
    // Negated as unsigned, because the smallest int64_t has no positive counterpart.
    const uint64_t magnitude = negative ? 0 - uint64_t(value) : uint64_t(value);
    const Standard standard = ReadStandard(format);
    if (format.empty() || standard.Letter == 'D' || standard.Letter == 'd') {
        if (negative) out += '-';
        AppendPadded(out, magnitude, standard.Precision);
    } else if (standard.Letter == 'X' || standard.Letter == 'x') {
        char text[16];
        const char* end =
            std::to_chars(text, std::end(text), uint64_t(value) & (~uint64_t(0) >> (64 - 8 * bytes)), 16).ptr;
        out.append(std::max<int>(0, standard.Precision - int(end - text)), '0');
        for (const char* c = text; c != end; ++c) out += standard.Letter == 'X' ? char(std::toupper(*c)) : *c;
    } else {
        // No uint64_t has more than 20 digits, so plain G never turns an integer into scientific
        // notation.
        AppendNumber(out, Decimal(magnitude, negative), 20, format, culture);
    }
}

void AppendReal(std::string& out, double value, int significant, std::string_view format,
                const Culture& culture) {
    if (std::isnan(value)) {
        out += "NaN";
    } else if (std::isinf(value)) {
        out += value < 0 ? "-Infinity" : "Infinity";
    } else {
        // Every format starts from these digits, not from the binary value. With 7 of them
        // 16777216 in N0 shows as "16,777,220".
        const Decimal number(value, significant);
        format.empty() ? AppendGeneral(out, number, significant, culture)
                       : AppendNumber(out, number, significant, format, culture);
    }
}

// Cuts and does not round, so that the fraction never carries into the seconds: 0.1239 s with two
// digits is "12". Seven is all that Ticks hold.
void AppendFraction(std::string& out, Ticks time, int digits) {
    digits = std::min(digits, 7);
    int64_t fraction = (time % seconds(1)).count();
    for (int i = digits; i < 7; ++i) fraction /= 10;
    AppendPadded(out, fraction, digits);
}

// What time spans and times of day write alike; anything else stands for itself. Returns how much was used.
int AppendTimeSymbol(std::string& out, Ticks time, char symbol, int run) {
    switch (symbol) {
        case 'H':
            AppendPadded(out, time / hours(1) % 24, run);
            return run;
        case 'm':
            AppendPadded(out, time / minutes(1) % 60, run);
            return run;
        case 's':
            AppendPadded(out, time / seconds(1) % 60, run);
            return run;
        case 'f':
            AppendFraction(out, time, run);
            return run;
        // Vanishes, so that "%d" can ask for the bare day: a single "d" would be a standard date
        // format.
        case '%':
            return 1;
        default:
            out += symbol;
            return 1;
    }
}

void AppendSpan(std::string& out, Ticks span, std::string_view format) {
    const bool negative = span < Ticks(0);
    // Only the default format writes the minus. A custom pattern shows the size alone: -90 seconds
    // in "mm:ss" read "01:30".
    if (negative) span = -span;
    if (format.empty() || format == "c") {
        if (negative) out += '-';
        // Days appear only when there are some, as in "1.02:00:00". The span is positive by now,
        // so these inner calls add no second sign.
        if (span >= days(1)) AppendSpan(out, span, "d'.'");
        return AppendSpan(out, span, span % seconds(1) == Ticks(0) ? "hh:mm:ss" : "hh:mm:ss.fffffff");
    }
    WalkPattern(out, format, [&](char c, int run) {
        // Spans know no halves of the day, so h and H both mean hours from 0 to 23, with whole
        // days left to d.
        if (c != 'd') return AppendTimeSymbol(out, span, c == 'h' ? 'H' : c, run);
        AppendPadded(out, span / days(1), run);
        return run;
    });
}

void AppendDate(std::string& out, DateTime date, std::string_view format, const Culture& culture) {
    // Runs the culture's own patterns through AppendDate() again. They need at least two
    // characters, or they would be taken for a standard letter themselves.
    auto standard = [&](std::string_view first, std::string_view second) {
        AppendDate(out, date, first, culture);
        if (second.empty()) return;
        out += ' ';
        AppendDate(out, date, second, culture);
    };
    if (format.size() < 2) {
        switch (format.empty() ? 'G' : format[0]) {
            case 'd':
                return standard(culture.shortDate, {});
            case 'D':
                return standard(culture.longDate, {});
            case 't':
                return standard(culture.shortTime, {});
            case 'T':
                return standard(culture.longTime, {});
            case 'g':
                return standard(culture.shortDate, culture.shortTime);
            case 'G':
                return standard(culture.shortDate, culture.longTime);
            default:
                Fail("No such date format", format);
        }
    }
    const auto calendar = date.Calendar();
    const Ticks time = date.TimeOfDay();
    const int hour = int(time / hours(1));
    WalkPattern(out, format, [&](char c, int run) {
        switch (c) {
            case 'd':
                // One or two letters give the number, three the short name, four or more the full
                // one.
                if (run < 3)
                    AppendPadded(out, unsigned(calendar.day()), run);
                else
                    out += (run == 3 ? culture.Calendar().shortDays
                                     : culture.Calendar().days)[date.Weekday().c_encoding()];
                return run;
            case 'M':
                if (run < 3)
                    AppendPadded(out, unsigned(calendar.month()), run);
                else
                    out += (run == 3 ? culture.Calendar().shortMonths
                                     : culture.Calendar().months)[unsigned(calendar.month()) - 1];
                return run;
            case 'y':
                // "yy" shows 2024 as 24, "yyyy" in full.
                AppendPadded(out, run < 3 ? int(calendar.year()) % 100 : int(calendar.year()), run);
                return run;
            case 'h':
                // Turns 0 to 23 into 12, 1 to 11 and again 12, 1 to 11: hour 0 gives 11 + 1 and
                // hour 13 gives 0 + 1.
                AppendPadded(out, (hour + 11) % 12 + 1, run);
                return run;
            case 't':
                out += culture.Calendar().dayHalves[hour / 12];
                return run;
            case 'z': {
                const int offset = int(date.UtcOffset().count());
                // The sign is written apart, since dividing would lose it for offsets under an
                // hour. For -210 minutes "zzz" gives "-03:30" and "zz" gives "-03".
                out += offset < 0 ? '-' : '+';
                AppendPadded(out, std::abs(offset) / 60, std::min(run, 2));
                if (run > 2) AppendPadded(out += ':', std::abs(offset) % 60, 2);
                return run;
            }
            case '/':
                out += culture.dateSeparator;
                return 1;
            default:
                return AppendTimeSymbol(out, time, c, run);
        }
    });
}

// Where the parts of "{index[,width][:format]}" are read.
struct Reader {
    std::string_view Pattern;
    size_t At;

    // Zero past the end, which matches none of the characters looked for, so an unfinished
    // placeholder fails and is not read beyond.
    char Peek() const { return At < Pattern.size() ? Pattern[At] : '\0'; }
    void SkipBlanks() {
        while (Peek() == ' ') ++At;
    }
    int Number() {
        int value = 0;
        const char* end = Pattern.data() + Pattern.size();
        auto [rest, error] = std::from_chars(Pattern.data() + At, end, value);
        // from_chars accepts a minus, hence the test for negative values. The upper bound also
        // keeps a mistyped width from filling the output with blanks.
        if (error != std::errc() || value < 0 || value > 1000)
            Fail("Faulty placeholder in the text", Pattern);
        At = rest - Pattern.data();
        SkipBlanks();
        return value;
    }
};

void AppendPlaceholder(std::string& out, const Culture& culture, Reader& reader,
                       std::span<const FormatArg> args) {
    const size_t index = reader.Number();
    if (index >= args.size()) Fail("Too few arguments for the text", reader.Pattern);
    int width = 0;
    bool left = false;
    if (reader.Peek() == ',') {
        ++reader.At;
        reader.SkipBlanks();
        if ((left = reader.Peek() == '-')) ++reader.At;
        width = reader.Number();
    }
    std::string_view format;
    if (reader.Peek() == ':') {
        const size_t start = reader.At + 1;
        // A format reaches to the next brace of either kind and so cannot contain one; an opening
        // brace there fails the check below.
        reader.At = std::min(reader.Pattern.find_first_of("{}", start), reader.Pattern.size());
        format = reader.Pattern.substr(start, reader.At - start);
    }
    if (reader.Peek() != '}') Fail("Faulty placeholder in the text", reader.Pattern);
    ++reader.At;

    const size_t start = out.size();
    args[index].AppendTo(out, format, culture);
    // Widths count letters, not bytes, so texts beyond ASCII line up as well. A value longer than
    // its width stays whole.
    const int letters = int(CountLetters(std::string_view(out).substr(start)));
    if (letters < width) out.insert(left ? out.size() : start, width - letters, ' ');
}

}  // namespace

void FormatArg::AppendTo(std::string& out, std::string_view format, const Culture& culture) const {
    switch (_kind) {
        case Kind::Signed:
        case Kind::Unsigned:
            // An integer that carries a text shows it by default and for G; other formats, such as
            // D, get the number.
            if (!_text.empty() && (format.empty() || format == "G"))
                out += _text;
            else
                AppendInteger(out, _integer, _bytes, _kind == Kind::Signed, format, culture);
            break;
        case Kind::Float:
            AppendReal(out, _number, 7, format, culture);
            break;
        case Kind::Double:
            AppendReal(out, _number, 15, format, culture);
            break;
        case Kind::Text:
            out += _text;
            break;
        case Kind::Span:
            AppendSpan(out, Ticks(_integer), format);
            break;
        case Kind::Date:
            AppendDate(out, _date, format, culture);
            break;
        case Kind::Custom:
            _append(out, _object);
            break;
    }
}

void AppendFormat(std::string& out, const Culture& culture, std::string_view pattern,
                  std::span<const FormatArg> args) {
    // Whatever is thrown later, the output is cut back to this length, so the caller never finds
    // half a text in it.
    const size_t start = out.size();
    try {
        for (Reader reader{pattern, 0}; reader.At < pattern.size();) {
            const size_t brace = std::min(pattern.find_first_of("{}", reader.At), pattern.size());
            out += pattern.substr(reader.At, brace - reader.At);
            reader.At = brace + 1;
            if (brace == pattern.size()) break;
            // A doubled brace stands for one of its kind. This has to be tested before a
            // placeholder is begun.
            if (reader.Peek() == pattern[brace]) {
                out += pattern[brace];
                ++reader.At;
            } else if (pattern[brace] == '{') {
                AppendPlaceholder(out, culture, reader, args);
            } else {
                Fail("Single brace in the text", pattern);
            }
        }
    } catch (...) {
        out.resize(start);
        throw;
    }
}

std::string FormatForeign(const Culture& culture, std::string_view pattern, std::span<const FormatArg> args) {
    std::string out;
    try {
        AppendFormat(out, culture, pattern, args);
    } catch (const FormatError& error) {
        Log::Warning(error.what());
        out = pattern;
    }
    return out;
}

}  // namespace Engine
