/*
 * Turns the query of an address into encrypted form fields and decrypts the answers. EncryptQuery
 * splits the query, hashes each name and encrypts each value under the server's name of the
 * script, then cuts the query off the address. DecryptAnswer takes its key from the address
 * template after the same mapping of scripts, so both need the same dictionary.
 */
#include "core/url_util.h"

#include "core/aes_text.h"
#include "core/digest.h"
#include "engine/text.h"

namespace game {
namespace {

// Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole text is returned.
std::string_view AfterLastSlash(std::string_view path) { return path.substr(path.rfind('/') + 1); }

// A value may have been escaped for the query; the server decrypts the value itself.
std::string Unescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    const char* digits = text.data() + i + 1;
    // Both digits must exist and be hexadecimal: "%41" becomes "A", while "%4G" or a "%" at the
    // end stays as it is. A plus sign is not turned into a blank.
    const bool escaped = text[i] == '%' && i + 2 < text.size() &&
                         std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
    plain += escaped ? static_cast<char>(byte) : text[i];
    if (escaped) i += 2;
  }
  return plain;
}

}  // namespace

// The ending is added before the lookup, so "login" and "login.py" find the same entry. A name
// without an entry is returned with its ending.
std::string URLUtil::ServerNameOfScript(std::string_view script, const Dictionary& scripts) {
  const std::string name = Join(script, script.find(".py") == script.npos ? ".py" : "");
  const auto mapped = scripts.find(name);
  return mapped == scripts.end() ? name : mapped->second;
}

std::string URLUtil::WithServerScript(std::string_view url, const Dictionary& scripts) {
  const size_t query = url.find('?');
  if (query == url.npos) return std::string(url);
  const std::string_view script = AfterLastSlash(url.substr(0, query));
  const auto mapped = scripts.find(script);
  if (mapped == scripts.end()) return std::string(url);
  // The script ends right before the question mark, so its start is `query` less its length. With
  // "login.py" mapped to "in.py", "a/login.py?x=1" becomes "a/in.py?x=1".
  return Join(url.substr(0, query - script.size()), mapped->second, url.substr(query));
}

HttpFields URLUtil::EncryptQuery(std::string& url, const Dictionary& scripts) {
  const size_t mark = url.find('?');
  if (mark == url.npos) return {};
  std::string_view path = std::string_view(url).substr(0, mark);
  while (path.ends_with('/')) path.remove_suffix(1);
  // Slashes at the end were dropped, or the script's name would be empty here.
  const std::string key = ServerNameOfScript(AfterLastSlash(path), scripts);
  HttpFields form;
  for (std::string_view rest = std::string_view(url).substr(mark + 1); !rest.empty();) {
    const std::string_view pair = rest.substr(0, rest.find('&'));
    // The last pair has no & behind it, so the step is limited to what is left.
    rest.remove_prefix(std::min(pair.size() + 1, rest.size()));
    const std::string_view name = pair.substr(0, pair.find('='));
    // A name without = gets an empty value. Only the first = splits, so "a=b=c" has the value
    // "b=c".
    const std::string_view value = pair.substr(std::min(name.size() + 1, pair.size()));
    form.emplace_back(MUtils::Get16Md5Str(name), AESHelper::EncodeAES(Unescaped(value), key));
  }
  // Only now may the address change, since the views in the loop point into it. The question mark
  // is still there for the cut that follows.
  url = WithServerScript(url, scripts);
  url.resize(url.find('?'));
  return form;
}

std::string URLUtil::DecryptAnswer(std::string_view answer, std::string_view addressTemplate,
                                   const Dictionary& scripts) {
  try {
    return AESHelper::DecodeAES(TrimBlanks(answer),
                                AfterLastSlash(WithServerScript(addressTemplate, scripts)));
  } catch (const GameError&) {
    // A caller cannot tell this from an answer that is really empty. Exceptions of other types
    // pass through.
    return {};
  }
}

}  // namespace game
