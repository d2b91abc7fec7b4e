/*
 * Makes the callback that ends a request's mark and takes the sent text out of its input.
 */
#include "widgets/texts/send_text.h"

#include "core/lifetime.h"
#include "data/under_way.h"
#include "engine/ui/input_field.h"

namespace game {

static PerLogin<UnderWay> texts_under_way;

RequestEnded EmptyWhenDone(UIInput& input) {
  if (texts_under_way->Has(input.Id())) return {};
  return [mark = texts_under_way->Begin(input.Id()), from = Ref(&input),
          sent = input.Value()](const RequestEnd& end) {
    mark(end);
    // With "Hello" sent and "Hello all" in the input, " all" is what stays.
    if (end != RequestEnd::Done || !from || !from->Value().starts_with(sent)) return;
    from->SetValue(std::string_view(from->Value()).substr(sent.size()));
  };
}

}  // namespace game
