-- UI components: plain objects bound to a node each, in a tree below a script panel.

local function binding(node) return GetComponent(node, "UIFieldInfos") or node:AddComponent("UIFieldInfos") end

local function cast(component, class)
  if component and not IsA(component, class) then error("the node's component is no " .. class.className, 3) end
  return component
end

function ExtGetUICompent.CreateUICompent(component, node)
  if not Host.IsAlive(node) then return end
  binding(node).param = component
  component.sceneObject = node
  component:Init()
end

function ExtGetUICompent.Create(class, node)
  if not Host.IsAlive(node) then return nil end
  if not binding(node).param then ExtGetUICompent.CreateUICompent(New(class), node) end
  return cast(binding(node).param, class)
end

function ExtGetUICompent.ToSceneObjectCompent(class, node)
  local infos = Host.IsAlive(node) and GetComponent(node, "UIFieldInfos")
  if infos and IsA(infos.param, UIComponent) then return cast(infos.param, class) end
end

-- What panels and components share: children, and the pointer's callbacks.
local function parent_of_components(class)
  function class:AddCompent(component)
    if not self.listCompent then self.listCompent = {} end
    table.insert(self.listCompent, component)
  end
  function class:EachCompent(method)
    for _, child in ipairs(self.listCompent or {}) do child[method](child) end
  end
  function class:ClearCompent()
    self:EachCompent("ClearCompent")
    self.listCompent = {}
  end
  function class:Create(kind, node)
    if not Host.IsAlive(node) then return nil end
    local component = New(kind)
    ExtGetUICompent.CreateUICompent(component, node)
    self:AddCompent(component)
    return component
  end
  for _, name in ipairs({"AddClickAction", "AddClickEvent", "AddDragEvent", "AddPressAndUpEvent", "AddPressEvent",
                         "AddHoverMouseOverAction", "AddHoverMouseOutAction"}) do
    class[name] = function(self, node, call)
      if type(node) == "string" then node = self:FindChildPath(node) end
      ExtGetUICompent[name](node, call)
    end
  end
  function class:OnInitPublicFields() end
  function class:_OnInit() end
  function class:_OnUpdate() end
  return class
end

parent_of_components(Class("UIComponent")).IsOpenUpdate = false

function UIComponent:Init()
  self:OnInitPublicFields()
  self:_OnInit()
end
function UIComponent:_OnClose() self:EachCompent("_OnClose") end
function UIComponent:_OnResume() self:EachCompent("_OnResume") end
function UIComponent:_OnPause() self:EachCompent("_OnPause") end
function UIComponent:get_transform() return self.sceneObject end
function UIComponent:GetComponent(kind) return GetComponent(self.sceneObject, kind) end
function UIComponent:AddComponent(kind) return AddComponent(self.sceneObject, kind) end
function UIComponent:StartRoutine(body) return StartRoutine(binding(self.sceneObject), body) end

-- Hide = true shows it.
function UIComponent:set_Hide(shown)
  self.sceneObject:SetActive(shown)
  if shown then self:_OnResume() else self:_OnPause() end
end

function UIComponent:Update()
  -- A destroyed component is still among its parent's.
  if not self.IsOpenUpdate or not Host.IsAlive(self.sceneObject) or not self.sceneObject.activeSelf then return end
  self:_OnUpdate()
  self:EachCompent("Update")
end

function UIComponent:Destroy()
  self.sceneObject:Destroy()
  self:_OnClose()
  self:ClearCompent()
  self.sceneObject = nil
end

-- A panel in the manner of the built-in ones: _OnOpen gets the list of its arguments.
parent_of_components(Class("UIPanelCtrlBase", Component)).carrier = "ScriptPanel"

function UIPanelCtrlBase:Open(args) self:_OnOpen(args) end
function UIPanelCtrlBase:_OnOpen() end
function UIPanelCtrlBase:set_IsOpenUpdate(on) self.base.IsOpenUpdate = on end
function UIPanelCtrlBase:FindComponentPath(kind, path)
  local node = self:FindChildPath(path)
  return node and GetComponent(node, kind)
end
function UIPanelCtrlBase:StartCoroutine(body) return StartRoutine(self, body) end
function UIPanelCtrlBase:StopCoroutine(routine) StopRoutine(routine) end
function UIPanelCtrlBase:Update()
  self:_OnUpdate()
  self:EachCompent("Update")
end

-- Calls the method now and whenever data of this type changes, until the panel closes.
function UIPanelCtrlBase:Watch(dataType, redraw)
  self:Subscribe(dataType, function() redraw(self) end, true)
  redraw(self)
end
-- Calls the method with the payload of each later publication.
function UIPanelCtrlBase:Listen(dataType, receive)
  self:Subscribe(dataType, function(payload) receive(self, table.unpack(payload)) end, false)
end

-- _OnOpen gets one argument, or the list of several.
Class("ILRPanelBase", UIPanelCtrlBase)
function ILRPanelBase:Open(args) self:_OnOpen(#args > 1 and args or args[1]) end

-- The built-in announcement panel, to be extended.
Class("UIAnnouncement", UIPanelCtrlBase).carrier = "ScriptAnnouncement"
function UIAnnouncement:_OnOpen(args) self.base:OnOpen(args) end

-- Declares the class of a panel. It takes the place of a built-in one of that id; its layer and whether it
-- fills the screen are the layout's. Of two classes for one id the first counts.
local panels = {}
function Panel(id, super)
  super = super or ILRPanelBase
  if not IsA(setmetatable({}, super), UIPanelCtrlBase) then
    print(id .. " is an invalid UILogicHandler")
    return {}
  elseif panels[id] then
    print("Prefab:" .. id .. " already has a handler" .. panels[id].className)
    return {}
  end
  local class = Class(id:match("[^/]*$"), super)
  panels[id] = class
  Host.RegisterPanel(id, class.className, class.carrier)
  return class
end
