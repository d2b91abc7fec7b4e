#pragma once

#include "engine/scene/stored_json.h"
#include "engine/scene/template.h"

namespace game {

// The second half of Template::Parse(): what ReadStored() gave, on any thread, becomes nodes.
std::unique_ptr<Template> BuildTemplate(const StoredJson& json, std::string_view name,
                                        const FindAsset& find_asset, std::vector<std::string>& errors,
                                        TemplateCheck* check = nullptr);

}  // namespace game
