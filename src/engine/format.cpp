/*
 * Turns a format with holes into text. TryFormat copies plain characters, lets Hole::Read take
 * each pair of braces apart and has the argument append itself through FormatArg::Write. Numbers
 * first become decimal text and then a Decimal, so that rounding and grouping work on the digits a
 * reader would see; WriteNumber then picks a standard letter, a counted word or a pattern. A
 * format that can't be met makes the writers return false, on which TryFormat drops the whole text
 * and FormatList logs it.
 */
#include "engine/format.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/text.h"

namespace game {
namespace {

// A number as its decimal digits, which is what formats round and arrange.
struct Decimal {
  // False for zero, as Tidy sees to it.
  bool negative = false;
  std::string whole;     // no zeros in front: empty below 1
  std::string fraction;  // no zeros at the end

  // Takes an optional minus, digits and a point; an exponent is not understood. "-012.50" becomes
  // negative, whole "12", fraction "5".
  explicit Decimal(std::string_view text) {
    negative = text.starts_with('-');
    text.remove_prefix(negative);
    const size_t point = std::min(text.find('.'), text.size());
    whole = text.substr(0, point);
    if (point < text.size()) fraction = text.substr(point + 1);
    Tidy();
  }

  void Tidy() {
    // With nothing but zeros the search gives npos, which erases the whole text; below, npos + 1
    // is 0 and does the same. So -0.00 ends as two empty texts and loses its sign.
    whole.erase(0, whole.find_first_not_of('0'));
    fraction.erase(fraction.find_last_not_of('0') + 1);
    if (whole.empty() && fraction.empty()) negative = false;
  }

  void TimesHundred() {
    // Moves two digits over the point, so nothing is lost as it could be in a multiplication: 0.5
    // has the fraction "500", of which "50" becomes the whole part.
    fraction.append(2, '0');
    whole += fraction.substr(0, 2);
    fraction.erase(0, 2);
    Tidy();
  }

  void Round(size_t decimals) {
    if (fraction.size() <= decimals) return;
    // The first dropped digit decides alone. The sign is kept apart, so halves move away from zero
    // on both sides.
    const bool up = fraction[decimals] >= '5';
    fraction.resize(decimals);
    if (up) {
      // The zero in front stops the carry and gives it room. 9.996 to two decimals: "0999" becomes
      // "1000", which splits into "10" and "00", and Tidy leaves 10.
      std::string digits = "0" + whole + fraction;
      size_t i = digits.size() - 1;
      while (digits[i] == '9') digits[i--] = '0';
      ++digits[i];
      whole = digits.substr(0, digits.size() - decimals);
      fraction = digits.substr(digits.size() - decimals);
    }
    Tidy();
  }

  std::string Text(size_t least_whole, size_t least_fraction, bool grouped) const {
    std::string text = negative ? "-" : "";
    const size_t length = std::max(least_whole, whole.size());
    for (size_t left = length; left > 0; --left) {
      text += left > whole.size() ? '0' : whole[whole.size() - left];
      // `left` still counts the digit just written. In 1234567 the commas follow at 7 and 4, which
      // gives 1,234,567. Zeros put in front are grouped too.
      if (grouped && left > 1 && left % 3 == 1) text += ',';
    }
    if (least_fraction > 0 || !fraction.empty()) {
      text += '.' + fraction;
      if (fraction.size() < least_fraction) text.append(least_fraction - fraction.size(), '0');
    }
    return text;
  }
};

// One letter with up to two digits behind it, such as N2.
bool WriteStandard(std::string& out, std::string_view format, Decimal number, bool is_integer) {
  const auto digits = ParseNumber<uint32_t>(format.substr(1));
  // N, F and P take two decimals if the format names no number, while D takes at least one digit:
  // 5 as D3 is 005.
  const size_t decimals = digits.value_or(2);
  const int letter = std::toupper(format[0]);
  switch (letter) {
    case 'D':
      if (!is_integer) return false;
      out += number.Text(std::max(1u, digits.value_or(1)), 0, /*grouped=*/false);
      return true;
    // Before the rounding, so that the decimals are those of the percentage: 0.12345 as P2 is
    // 12.35%.
    case 'P': number.TimesHundred(); [[fallthrough]];
    case 'N':
    case 'F':
      number.Round(decimals);
      out += number.Text(1, decimals, letter != 'F');
      if (letter == 'P') out += '%';
      return true;
    // Writes every digit there is. With a number behind the letter it returns false although the
    // digits are appended already; TryFormat then drops the text.
    case 'G': out += number.Text(1, 0, /*grouped=*/false); return !digits;
    default: return false;
  }
}

// Walks a pattern: digits go to `place`, everything else to `other`.
template <class Place, class Other>
void WalkPattern(std::string_view pattern, Place place, Other other) {
  for (size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    if (c == '0' || c == '#' || c == '.' || c == ',' || c == '%') {
      place(c);
    } else if (c == '\\' && i + 1 < pattern.size()) {
      // The character behind a backslash is plain text even if it would be a place. A backslash at
      // the very end has none behind it and is written itself.
      other(pattern[++i]);
    } else if (c == '\'' || c == '"') {
      while (++i < pattern.size() && pattern[i] != c) other(pattern[i]);
    } else {
      other(c);
    }
  }
}

// What the places of a pattern ask for.
struct Places {
  size_t whole = 0, decimals = 0;
  size_t least_whole = 0, least_decimals = 0;  // with zeros where the number has no digits
  bool grouped = false, percent = false;
};

// Walks the pattern as FillPattern does later, so both agree on which characters are places and
// which are quoted text.
Places PlacesOf(std::string_view pattern) {
  Places places;
  bool point = false;
  const auto count = [&](char c) {
    point |= c == '.';
    // Where the comma stands among the whole places makes no difference; behind the point it is
    // ignored.
    places.grouped |= c == ',' && !point;
    places.percent |= c == '%';
    if (c != '0' && c != '#') return;
    if (point) {
      ++places.decimals;
      // The last 0 counts, together with the places before it: .#0 always shows two decimals.
      if (c == '0') places.least_decimals = places.decimals;
    } else {
      ++places.whole;
      // From the first 0 on, each place must show a digit: #0# has three whole places, of which
      // two are filled with zeros if need be.
      if (c == '0' || places.least_whole > 0) ++places.least_whole;
    }
  };
  WalkPattern(pattern, count, [](char) {});
  return places;
}

// Puts the digits into the places. The first one takes all that there are too many.
void FillPattern(std::string& out, std::string_view pattern, const Places& places, const Decimal& number) {
  // The number must be rounded to the pattern's decimals already, as further digits would silently
  // be left out.
  const std::string digits = number.Text(places.least_whole, places.least_decimals, /*grouped=*/false);
  const size_t whole = std::min(digits.find('.'), digits.size()) - number.negative;
  if (number.negative) out += '-';
  // `at` is the next character of `digits` to write and starts behind the minus, which is written
  // already. `places_left` counts the whole places still to come.
  size_t at = number.negative, places_left = places.whole;
  bool point = false;
  const auto write_whole = [&](size_t until) {  // until so many digits are left
    for (size_t left = whole + number.negative - at; left > until; --left) {
      out += digits[at++];
      if (places.grouped && left > 1 && left % 3 == 1) out += ',';
    }
  };
  const auto write = [&](char c) {
    if (c == '%') out += c;
    if (c == '.' && !point) {
      // Writes whole digits for which no place stood before the point: 12.5 in .00 gives 12.50.
      // The point itself appears only if decimals follow, so 3 in 0.## stays 3.
      write_whole(0);
      point = true;
      if (at < digits.size()) out += digits[at++];
    }
    if (c != '0' && c != '#') return;
    if (!point) {
      // Leaves one digit for each place still to come. With 1234567 in #,##0 the first of four
      // places leaves three digits and so writes "1,234,"; with 5 the first three places write
      // nothing and the last writes the 5.
      write_whole(--places_left);
    } else if (at < digits.size()) {
      out += digits[at++];
    }
  };
  WalkPattern(pattern, write, [&](char c) { out += c; });
}

// A pattern such as 0.## or #,##0, perhaps one each for positive, negative and zero, parted by semicolons.
void WritePattern(std::string& out, std::string_view format, Decimal number) {
  enum { kPositive, kNegative, kZero };
  std::string_view patterns[3] = {format};
  // Cuts at the first two semicolons at most. A part that is missing stays empty, and then the
  // first pattern serves, with a minus for negative numbers.
  for (size_t i = 0; i < 2 && patterns[i].find(';') != format.npos; ++i) {
    const size_t end = patterns[i].find(';');
    patterns[i + 1] = patterns[i].substr(end + 1);
    patterns[i] = patterns[i].substr(0, end);
  }
  std::string_view pattern = patterns[kPositive];
  if (number.negative && !patterns[kNegative].empty()) {
    pattern = patterns[kNegative];
    number.negative = false;  // that pattern writes its own sign
  }

  const Places places = PlacesOf(pattern);
  if (places.percent) number.TimesHundred();
  number.Round(places.decimals);
  // Asked after rounding, so 0.004 in 0.00;;none writes "none". The call below gets only the third
  // part, which is shorter, so it comes to an end.
  if (number.whole.empty() && number.fraction.empty() && !patterns[kZero].empty()) {
    WritePattern(out, patterns[kZero], number);
  } else {
    FillPattern(out, pattern, places, number);
  }
}

// Which of the forms of a counted word a number takes. Languages differ in how many they have, and so their
// number tells the rule: one and others, or Arabic's one, two, few, many and round hundreds.
size_t FormOf(const Decimal& number, size_t forms) {
  // `forms` must be at least 1, as WriteCounted makes sure. The last form is the one for all other
  // numbers.
  const size_t others = forms - 1;
  if (!number.fraction.empty()) return others;
  if (number.whole == "1") return 0;
  if (forms != 5) return others;
  if (number.whole == "2") return 1;
  const int64_t in_hundred = ParseNumber<int64_t>(number.whole).value_or(0) % 100;
  // With five forms, 3 to 10 take the third, 11 to 99 the fourth, and 0, 100, 101 and 102 the
  // last; 103 begins again with the third.
  return in_hundred > 10 ? 3 : in_hundred > 2 ? 2 : others;
}

// Each form is a pattern, which may write the number or do without it: 1 day|0 days.
void WriteCounted(std::string& out, std::string_view forms, const Decimal& number) {
  const size_t count = static_cast<size_t>(std::count(forms.begin(), forms.end(), '|')) + 1;
  // The form is below the count, so there is a bar to cut at in each round. For 3 in "1 day|0
  // days" the first form goes, and "0 days" writes "3 days".
  for (size_t form = FormOf(number, count); form > 0; --form) forms.remove_prefix(forms.find('|') + 1);
  WritePattern(out, forms.substr(0, forms.find('|')), number);
}

bool WriteNumber(std::string& out, std::string_view format, std::string text, bool is_integer) {
  // Infinity and not-a-number have no digits to arrange and are written as they are, whatever the
  // format.
  const bool is_finite = text.find_first_of("0123456789") != text.npos;
  if (format.empty() || !is_finite) {
    out += text;
    return true;
  }
  const Decimal number(text);
  // Tested before patterns, in which letters are plain text. "N2" is standard, while "day" has
  // letters behind the first and so is a pattern.
  const bool standard =
      std::isalpha(static_cast<unsigned char>(format[0])) && format.size() <= 3 &&
      std::all_of(format.begin() + 1, format.end(), [](char c) { return c >= '0' && c <= '9'; });
  if (standard) return WriteStandard(out, format, number, is_integer);
  if (format.find('|') != format.npos) {
    WriteCounted(out, format, number);
  } else {
    WritePattern(out, format, number);
  }
  return true;
}

bool WriteTime(std::string& out, std::string_view format, LocalTime time) {
  using namespace std::chrono;
  if (format.empty()) format = "yyyy/MM/dd HH:mm:ss";
  const auto day = floor<days>(time);
  const year_month_day date(day);
  const hh_mm_ss clock(time - day);
  for (size_t i = 0; i < format.size();) {
    const char c = format[i];
    // A run of one character is one field, and its length is the least number of digits: at nine
    // o'clock H gives 9 and HH gives 09. MMM gives a month of three digits, not a name.
    const size_t length = std::min(format.find_first_not_of(c, i), format.size()) - i;
    i += length;
    const auto hours = clock.hours().count();
    const int64_t part = c == 'y'   ? static_cast<int>(date.year())
                         : c == 'M' ? static_cast<unsigned>(date.month())
                         : c == 'd' ? static_cast<unsigned>(date.day())
                         : c == 'H' ? hours
                         : c == 'h' ? (hours + 11) % 12 + 1
                         : c == 'm' ? clock.minutes().count()
                         : c == 's' ? clock.seconds().count()
                                    : -1;
    // No part of a time is below zero here, so -1 marks characters that stand for themselves.
    if (part < 0) {
      out.append(length, c);
    } else {
      // One or two y give the year within its century: 2000 becomes 0 and is padded to 00 for yy.
      out += Decimal(std::to_string(c == 'y' && length <= 2 ? part % 100 : part)).Text(length, 0, false);
    }
  }
  return true;
}

// The parts of "{index,width:format}" between its braces.
struct Hole {
  size_t index = 0;
  int width = 0;
  std::string_view format;

  static std::optional<Hole> Read(std::string_view text) {
    Hole hole;
    // The colon is looked for first, so that the comma in {0:#,##0} belongs to the format and is
    // not taken for a width.
    const size_t colon = std::min(text.find(':'), text.size());
    if (colon < text.size()) hole.format = text.substr(colon + 1);
    text = text.substr(0, colon);
    const size_t comma = std::min(text.find(','), text.size());
    if (comma < text.size()) {
      const auto width = ParseNumber<int>(text.substr(comma + 1));
      // Limits the padding that a format can ask for. The width may be negative, which puts the
      // blanks behind the text.
      if (!width || *width < -1000 || *width > 1000) return std::nullopt;
      hole.width = *width;
    }
    const auto index = ParseNumber<uint32_t>(text.substr(0, comma));
    if (!index) return std::nullopt;
    hole.index = *index;
    return hole;
  }
};

}  // namespace

FormatArg::FormatArg(const Value& value) {
  if (value.Is<int32_t>()) {
    data_ = static_cast<int64_t>(value.As<int32_t>());
  } else if (value.Is<int64_t>()) {
    data_ = value.As<int64_t>();
  } else if (value.Is<float>()) {
    data_ = value.As<float>();
  } else if (value.Is<double>()) {
    data_ = value.As<double>();
  } else if (value.Is<std::string_view>()) {
    data_ = value.As<std::string_view>();
  } else if (!value.IsNone()) {
    // Other kinds are kept by address, so the value must outlive the argument. None leaves `data_`
    // empty, which writes nothing.
    data_ = &value;
  }
}

bool FormatArg::Write(std::string& out, std::string_view format) const {
  if (const auto* number = std::get_if<int64_t>(&data_)) {
    return WriteNumber(out, format, std::to_string(*number), /*is_integer=*/true);
  }
  // A float is not widened first: 0.1f as a double would show digits such as 0.100000001490116.
  if (const auto* number = std::get_if<float>(&data_))
    return WriteNumber(out, format, NumberText(*number), /*is_integer=*/false);
  if (const auto* number = std::get_if<double>(&data_))
    return WriteNumber(out, format, NumberText(*number), /*is_integer=*/false);
  if (const auto* time = std::get_if<LocalTime>(&data_)) return WriteTime(out, format, *time);
  // Texts, other values and flags ignore the format.
  if (const auto* text = std::get_if<std::string_view>(&data_)) out += *text;
  if (const auto* value = std::get_if<const Value*>(&data_)) out += (*value)->Text();
  if (const auto* flag = std::get_if<bool>(&data_)) out += *flag ? "True" : "False";
  return true;
}

std::optional<std::string> TryFormat(std::string_view format, std::span<const FormatArg> args) {
  std::string out;
  for (size_t i = 0; i < format.size(); ++i) {
    const char c = format[i];
    if (c != '{' && c != '}') {
      out += c;
      continue;
    }
    if (i + 1 < format.size() && format[i + 1] == c) {  // doubled braces stand for themselves
      out += c;
      ++i;
      continue;
    }
    // The hole ends at the first closing brace, so its format can't contain one.
    const size_t end = format.find('}', i);
    if (c == '}' || end == format.npos) return std::nullopt;
    const auto hole = Hole::Read(format.substr(i + 1, end - i - 1));
    if (!hole || hole->index >= args.size()) return std::nullopt;
    const size_t start = out.size();
    if (!args[hole->index].Write(out, hole->format)) return std::nullopt;
    const size_t length = LengthOf(std::string_view(out).substr(start));
    const size_t width = static_cast<size_t>(std::abs(hole->width));
    // {0,5} turns 42 into three blanks and 42; {0,-5} puts the blanks behind it.
    if (length < width) out.insert(hole->width > 0 ? start : out.size(), width - length, ' ');
    i = end;
  }
  return out;
}

std::string FormatList(std::string_view format, std::span<const FormatArg> args) {
  auto text = TryFormat(format, args);
  if (!text) LogError("broken format for ", args.size(), " arguments: ", format);
  return std::move(text).value_or("");
}

double RoundEven(double number, int decimals) {
  const double scale = std::pow(10.0, decimals);
  // nearbyint follows the current rounding mode, which is to even unless the program changes it:
  // 0.125 to two decimals is 12.5, then 12, then 0.12.
  return std::nearbyint(number * scale) / scale;
}

}  // namespace game
