/*
 * Holds the table of supported cultures and does the text work that depends on language: calendar
 * names, sorting, letter case and reading numbers. Formats come straight from the table, while
 * names and collators are loaded from ICU on first use and kept. Case changes take a short path
 * for ASCII and go to ICU otherwise. The number readers rewrite or trim their input and hand it to
 * one strict parser that takes all of the text or nothing.
 */
#include "engine/text/Culture.h"

#include <unicode/casemap.h>
#include <unicode/dtfmtsym.h>
#include <unicode/ucol.h>
#include <unicode/utf8.h>

#include <charconv>

namespace Engine {

namespace {

// The first entry is the invariant culture and the second the one current at the start, so both
// places are fixed. Searches return the first match. An entry without a language can be found by
// name only.
constexpr Culture kCultures[] = {
    // clang-format off
    {"", "", ".", ",", " %", "MM/dd/yyyy", "dddd, dd MMMM yyyy", "HH:mm", "HH:mm:ss", '/'},
    {"en-US", "English", ".", ",", "%", "M/d/yyyy", "dddd, MMMM d, yyyy", "h:mm tt", "h:mm:ss tt", '/'},
    {"fr-FR", "French", ",", "\u00A0", "\u00A0%", "dd/MM/yyyy", "dddd d MMMM yyyy", "HH:mm", "HH:mm:ss", '/'},
    {"de-DE", "German", ",", ".", "\u00A0%", "dd.MM.yyyy", "dddd, d. MMMM yyyy", "HH:mm", "HH:mm:ss", '.'},
    {"nl-NL", "Dutch", ",", ".", "%", "d-M-yyyy", "dddd d MMMM yyyy", "HH:mm", "HH:mm:ss", '-'},
    {"es-ES", "Spanish", ",", ".", "\u00A0%", "dd/MM/yyyy", "dddd, d 'de' MMMM 'de' yyyy", "H:mm", "H:mm:ss", '/'},
    {"ja-JP", "Japanese", ".", ",", "%", "yyyy/MM/dd", "yyyy年M月d日", "H:mm", "H:mm:ss", '/'},
    {"ko-KR", "Korean", ".", ",", "%", "yyyy-MM-dd", "yyyy년 M월 d일 dddd", "tt h:mm", "tt h:mm:ss", '-'},
    {"zh-HK", "Chinese Traditional", ".", ",", "%", "d/M/yyyy", "yyyy年M月d日", "H:mm", "H:mm:ss", '/'},
    {"zh-CN", "", ".", ",", "%", "yyyy/M/d", "yyyy年M月d日", "H:mm", "H:mm:ss", '/'},
    // clang-format on
};

// Points at a culture that must outlive its use. The entries are constant, so readers need no
// ordering beyond the atomic pointer itself.
std::atomic<const Culture*> currentCulture = &kCultures[1];

// What takes a while to load: once for each culture that is asked for it.
struct Lore {
    explicit Lore(const Culture& culture) {
        UErrorCode error = U_ZERO_ERROR;
        // The invariant culture takes its calendar names from English, but its collators below are
        // opened with the empty name, ICU's root order.
        const icu::Locale locale(culture.name.empty() ? "en" : culture.name.data());
        const icu::DateFormatSymbols symbols(locale, error);
        using Symbols = icu::DateFormatSymbols;
        int32_t count = 0;
        // `count` is set by the getter in the argument, which runs before this body, so one
        // variable serves all five calls. Neither array is overrun if their sizes differ.
        auto copy = [&](const icu::UnicodeString* from, auto& to, int first = 0) {
            for (int i = 0; i < int(to.size()) && first + i < count; ++i) from[first + i].toUTF8String(to[i]);
        };
        copy(symbols.getMonths(count, Symbols::STANDALONE, Symbols::WIDE), names.months);
        copy(symbols.getMonths(count, Symbols::STANDALONE, Symbols::ABBREVIATED), names.shortMonths);
        // ICU numbers weekdays from 1, Sunday, and leaves slot 0 unused; starting at 1 puts Sunday
        // at index 0 here.
        copy(symbols.getWeekdays(count, Symbols::STANDALONE, Symbols::WIDE), names.days, 1);
        copy(symbols.getWeekdays(count, Symbols::STANDALONE, Symbols::ABBREVIATED), names.shortDays, 1);
        copy(symbols.getAmPmStrings(count), names.dayHalves);
        for (int ignoreCase = 0; ignoreCase < 2; ++ignoreCase) {
            // Each collator gets a fresh error code, since ICU calls do nothing once one is set.
            // One that cannot be opened is null, which Compare allows for.
            UErrorCode failed = U_ZERO_ERROR;
            order[ignoreCase] = ucol_open(culture.name.data(), &failed);
            // Secondary strength ignores case but keeps accents apart: "a" equals "A" but not "á".
            if (ignoreCase && order[1]) ucol_setStrength(order[1], UCOL_SECONDARY);
        }
    }
    Culture::CalendarNames names;
    UCollator* order[2];
};

// Must be given an entry of kCultures itself, not a copy, because its address yields the index.
// Threads that ask at once wait for a single load, and the result is never freed, so references to
// it stay valid.
const Lore& LoreOf(const Culture& culture) {
    static std::array<std::once_flag, std::size(kCultures)> once;
    static std::array<const Lore*, std::size(kCultures)> lore;
    const size_t index = &culture - kCultures;
    std::call_once(once[index], [&] { lore[index] = new Lore(culture); });
    return *lore[index];
}

const Culture* Search(std::string_view Culture::*field, std::string_view value) {
    for (const Culture& culture : kCultures)
        if (culture.*field == value) return &culture;
    return nullptr;
}

bool IsAscii(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return uint8_t(c) < 0x80; });
}

template <class Change>
std::string ChangeCase(std::string_view text, Change&& change) {
    std::string out;
    out.reserve(text.size());
    UErrorCode error = U_ZERO_ERROR;
    icu::StringByteSink<std::string> sink(&out);
    change(icu::StringPiece(text.data(), int32_t(text.size())), sink, error);
    // If ICU fails, the text comes back unchanged rather than cut off.
    return U_SUCCESS(error) ? out : std::string(text);
}

template <class Number>
std::optional<Number> ParseWhole(std::string_view text) {
    Number number{};
    // from_chars accepts a minus but no plus, so one plus is dropped. "+-5" keeps its plus and is
    // therefore refused.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    const char* end = text.data() + text.size();
    auto [rest, error] = std::from_chars(text.data(), end, number);
    // Text left over, as in "12x", and numbers out of range both give nothing.
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

}  // namespace

const Culture& Culture::Invariant() { return kCultures[0]; }
const Culture& Culture::Current() { return *currentCulture.load(std::memory_order_relaxed); }
void Culture::SetCurrent(const Culture& culture) { currentCulture = &culture; }
const Culture* Culture::Find(std::string_view name) { return Search(&Culture::name, name); }
const Culture* Culture::OfLanguage(std::string_view language) {
    return language.empty() ? nullptr : Search(&Culture::language, language);
}

const Culture::CalendarNames& Culture::Calendar() const { return LoreOf(*this).names; }

int Culture::Compare(std::string_view a, std::string_view b, bool ignoreCase) const {
    UErrorCode error = U_ZERO_ERROR;
    const UCollator* order = LoreOf(*this).order[ignoreCase];
    // Without a collator the bytes decide, so ignoreCase has no effect then. Callers should rely
    // on the sign of the result only.
    if (!order) return a.compare(b);
    return ucol_strcollUTF8(order, a.data(), int32_t(a.size()), b.data(), int32_t(b.size()), &error);
}

std::string_view Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    return first == text.npos ? std::string_view()
                              : text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

size_t CountLetters(std::string_view text) {
    return text.size() - size_t(std::count_if(text.begin(), text.end(), ContinuesLetter));
}

std::string ToUpper(std::string_view text) {
    if (IsAscii(text)) {
        std::string out(text);
        for (char& c : out)
            if (c >= 'a' && c <= 'z') c -= 32;
        return out;
    }
    return ChangeCase(text, [](auto from, auto& sink, auto& error) {
        // The empty locale keeps the result independent of the current culture. The length may
        // change: "ß" becomes "SS".
        icu::CaseMap::utf8ToUpper("", 0, from, sink, nullptr, error);
    });
}

std::string ToLower(std::string_view text) {
    if (IsAscii(text)) {
        std::string out(text);
        for (char& c : out)
            if (c >= 'A' && c <= 'Z') c += 32;
        return out;
    }
    return ChangeCase(text, [](auto from, auto& sink, auto& error) {
        icu::CaseMap::utf8ToLower("", 0, from, sink, nullptr, error);
    });
}

// Capitalizes the first letter of each word and lowers the rest, except in words without any small
// letter, which are taken for abbreviations: "NASA rOCKS" becomes "NASA Rocks".
std::string ToTitleCase(std::string_view text) {
    std::string out;
    out.reserve(text.size());
    const int32_t size = int32_t(text.size());
    for (int32_t i = 0; i < size;) {
        const int32_t start = i;
        UChar32 letter;
        U8_NEXT(text.data(), i, size, letter);
        // Separators and malformed bytes are copied as they are; U8_NEXT has already moved `i`
        // past them.
        if (letter < 0 || !u_isalnum(letter)) {
            out += text.substr(start, i - start);
            continue;
        }
        const int32_t second = i;
        bool small = u_islower(letter);
        while (i < size) {
            int32_t next = i;
            UChar32 c;
            U8_NEXT(text.data(), next, size, c);
            // Apostrophes and combining marks continue a word, so "don't" becomes "Don't" and not
            // "Don'T".
            if (c < 0 || !(u_isalnum(c) || c == '\'' || c == 0x2019 || u_charType(c) == U_NON_SPACING_MARK))
                break;
            small |= u_islower(c);
            i = next;
        }
        out += ToUpper(text.substr(start, second - start));
        const std::string_view rest = text.substr(second, i - second);
        small ? out += ToLower(rest) : out += rest;
    }
    return out;
}

// Rewrites the number into the plain form that from_chars reads: in German "1.234,5" becomes
// "1234.5". Group marks are dropped after the first character and before the decimal mark, without
// checking their spacing; after it they are refused.
std::optional<double> ParseNumber(std::string_view text, const Culture& culture) {
    char plain[64];
    size_t size = 0;
    bool fraction = false;
    for (text = Trimmed(text); !text.empty() && size < sizeof plain;) {
        if (!fraction && text.starts_with(culture.decimal)) {
            fraction = true;
            plain[size++] = '.';
            text.remove_prefix(culture.decimal.size());
        } else if (!fraction && size && text.starts_with(culture.group)) {
            text.remove_prefix(culture.group.size());
        } else if (std::string_view("0123456789+-eE").find(text[0]) != std::string_view::npos) {
            plain[size++] = text[0];
            text.remove_prefix(1);
        } else {
            return std::nullopt;
        }
    }
    // Text remains when the buffer of 64 characters is full, and such a number is refused rather
    // than cut short. Empty input fails in ParseWhole.
    return text.empty() ? ParseWhole<double>({plain, size}) : std::nullopt;
}

// Takes no group or decimal marks, and gives nothing when the value does not fit 64 bits.
std::optional<int64_t> ParseInteger(std::string_view text) { return ParseWhole<int64_t>(Trimmed(text)); }

}  // namespace Engine
