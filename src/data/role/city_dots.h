#pragma once

// Whether the city shows dots.
namespace game {

bool IsShowRedPoint();  // to this player at all
void NewFunctionOpen(bool isHave);

// Whether its screens have these.
bool IsMainUIPanelRedPointActive_Instance();
bool IsMainUIPanelRedPointActive_Activity();
bool IsMainUIPanelRedPointActive_OperationActivity();
bool IsMainUIPanelRedPointActive_Formation();
bool IsSceneUIPanelRedPointActive_OrnamentGrab();

}  // namespace game
