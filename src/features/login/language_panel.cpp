/*
 * Lets the player pick a language from the list in the constants table and apply it with a button.
 * Pick remembers the choice in tempSelect_ and rebuilds the grid with its tick, both on opening
 * and on each tap. Localization learns of the choice only in OnConfirm, so closing the panel
 * otherwise drops it.
 */
#include "core/split.h"
#include "engine/ui/label.h"
#include "enums/game_flow.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/MultilanguagePanel.h"
#include "platform/login/game_notice.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"

namespace game::login {
namespace {

struct LanguageChoice {
  // Both the key of the label's text and the value that SetLanguage gets.
  std::string name;
  bool ticked;
};

// A language to choose.
class MutilanguageItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto language = Data<LanguageChoice>();
    languageLbl->SetText(Localization::Get(language->name));
    selectFlag->SetActive(language->ticked);
  }

 private:
  Field<UILabel> languageLbl{"languageLbl"};
  Field<Node> selectFlag{"selectFlag"};
};

// Lets the player choose the game's language.
class UIMutilanguagePanel : public PanelOf<panels::MultilanguagePanel> {
 public:
  void OnOpen() override {
    grid->SetItemCallbackAction({this, &UIMutilanguagePanel::OnItemClick});
    Pick(Localization::curLanguage());
  }
  void OnConfirm() {
    // On a true result the news is not requested again, as the language is the same.
    const bool is_current = Localization::SetLanguage(tempSelect_);
    // The login asks for its news anyway. In the settings, those at hand are in the old language.
    if (!is_current && !GameStateManager::Instance().IsIn(GameState::GS_LOGIN))
      GameNoticeRequest::OpenGameNotice(false);
    ClosePanel();
  }

 private:
  void OnItemClick(UISuperGridItemCtrl& cell) { Pick(cell.Data<LanguageChoice>()->name); }
  // Takes its own copy, because the name comes from a cell of the list that is replaced below.
  void Pick(std::string language) {
    tempSelect_ = std::move(language);
    std::vector<LanguageChoice> choices;
    for (const auto name : Split(StaticDataCenter::GetConstVO()->mutiLanguages, ',', EmptyPieces::Dropped)) {
      // With "en,de" in the table and "de" picked, en comes unticked and de ticked. A current
      // language that is not in the table leaves all unticked, and confirming sets it again.
      choices.push_back({std::string(name), name == tempSelect_});
    }
    grid->SetInfoList(choices, item);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<MutilanguageItemCtrl> item{"item"};
  std::string tempSelect_;
};

const ComponentClass<MutilanguageItemCtrl> kLanguageCell;
const PanelClass<UIMutilanguagePanel, &UIMutilanguagePanel::OnConfirm> kLanguagePanel(
    panels::MultilanguagePanel);

}  // namespace
}  // namespace game::login
