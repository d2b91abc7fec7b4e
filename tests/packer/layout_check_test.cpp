/*
 * Checks layouts against a small content folder and one C++ source, and expects each mistake to be
 * reported once, with the file, the path of the node and, where there is one, the field. The
 * component MailPanel and its fields are known only from the source text.
 */
#include "layout_check.h"

#include <gmock/gmock.h>

#include "support/temp_folder.h"

namespace game {
namespace {

TEST(LayoutCheckTest, NamesFileAndNodeOfWhatIsUnknown) {
  TempFolder content, sources;
  sources.Write("mail.cpp", R"(class MailPanel { Field<int> limit{"limit"}, opens{"opens"}; };)");
  content.Write("art/ui/dot.png", "");
  content.Write("sounds/tap.ogg", "");
  content.Write("texts/English/mail.txt", "Mail_Title = Mail\n");
  // The cases put their fields on an instance of this piece, so sprite and audioClip are known
  // there without the case naming a component.
  content.Write("panels/pieces/Tag.json", R"({"components": [
    {"type": "UISprite", "sprite": "ui/dot"}, {"type": "UIButton"}, {"type": "UIPlaySound", "audioClip": "tap"}],
    "children": [{"name": "caption", "components": [{"type": "UILabel"}]}]})");
  // limit is accepted in the first case and unknown in the third, because only the first puts a
  // MailPanel on the node. Mail is a layout but no piece, as it lies outside panels/pieces.
  const std::pair<std::string, std::string> cases[] = {
      {R"("key": "Mail_Title", "onClick": "/:OnClick", "limit": 3, "components": [{"type": "MailPanel"}])",
       ""},
      {R"("widht": 3)", "top/tag widht: unknown field"},
      {R"("limit": 3)", "top/tag limit: unknown field"},
      {R"("components": [{"type": "MailPanel", "limti": 3}])", "top/tag MailPanel.limti: unknown field"},
      {R"("components": [{"type": "MailPane"}])", "top/tag: unknown component MailPane"},
      {R"("sprite": "ui/dott")", "top/tag sprite: no sprite ui/dott"},
      {R"("audioClip": "tip")", "top/tag audioClip: no asset tip"},
      {R"("key": "Mail_Titel")", "top/tag key: no text for the key Mail_Titel"},
      {R"("components": [{"type": "MailPanel", "opens": "City/MailPanel,2"}])", ""},
      {R"("components": [{"type": "MailPanel", "opens": "City/MailPanle"}])",
       "top/tag MailPanel.opens: no panel City/MailPanle"},
      {R"("color": "gian")", "top/tag color: \"gian\" is no colour"},
      {R"("label.text": "x")", "top/tag label.text: no node label"},
      {R"("onClick": "/cell:OnClick")", "top/tag onClick: no node cell"},
      {R"("components": [{"type": "UIPanel"}, {"type": "UIPanel"}])", "top/tag: a second UIPanel"},
      {R"("children": [{"piece": "Tagg"}])", "top/tag: no piece Tagg"},
      {R"("children": [{"piece": "Mail"}])", "top/tag: no piece Mail"}};
  for (const auto& [fields, error] : cases) {
    // The fields are set into a node tag below top, which gives the path top/tag in the errors.
    content.Write("panels/mail/Mail.json",
                  R"({"name": "top", "children": [{"piece": "Tag", "name": "tag", )" + fields + "}]}");
    const auto errors = CheckLayouts(content.Path(), sources.Path());
    if (error.empty()) {
      EXPECT_THAT(errors, testing::IsEmpty());
    } else {
      // Exactly one error is allowed, so a mistake must not bring others after it.
      EXPECT_THAT(errors, testing::ElementsAre(testing::StartsWith("panels/mail/Mail.json: " + error)));
    }
  }
}

}  // namespace
}  // namespace game
