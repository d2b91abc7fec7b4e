-- Classes are global tables: Class("MailCell", UISuperGridItemCtrl). An object of a class that derives from
-- one of the game has its native part in `base`, whose members it lends; self.base:CloseClick() inside the
-- override of that name runs the game's own.

local function inherited(class, name)
  while class do
    local member = rawget(class, name)
    if member ~= nil then return member end
    class = rawget(class, "super")
  end
end

local function get(self, name)
  local class = getmetatable(self)
  local member = inherited(class, name)
  if member ~= nil then return member end
  local getter = inherited(class, "get_" .. tostring(name))
  if getter then return getter(self) end
  local base = rawget(self, "base")
  if base and type(name) == "string" then return base[name] end
end

local function set(self, name, value)
  local setter = inherited(getmetatable(self), "set_" .. tostring(name))
  local base = rawget(self, "base")
  if setter then
    setter(self, value)
  elseif base and type(name) == "string" and Host.HasField(base, name) then
    base[name] = value
  else
    rawset(self, name, value)
  end
end

-- An override that asks for its own text gets the name of its class.
local function describe(self)
  local class = getmetatable(self)
  local text = inherited(class, "ToString")
  if not text or rawget(self, "describing") then return class.className end
  rawset(self, "describing", true)
  local _, result = pcall(text, self)
  rawset(self, "describing", nil)
  return result
end

local function less(a, b)
  local compare = inherited(getmetatable(a), "CompareTo")
  return compare ~= nil and compare(a, b) < 0
end

function Class(name, super)
  local class = {className = name, super = super, __index = get, __newindex = set, __tostring = describe, __lt = less}
  _G[name] = setmetatable(class, {__index = super})
  return class
end

function New(class, ...)
  local object = setmetatable({}, class)
  if class.Construct then object:Construct(...) end
  return object
end

function IsA(object, class)
  local own = type(object) == "table" and getmetatable(object)
  while own and own ~= class do own = rawget(own, "super") end
  return own == class
end

-- Called when a carrier first needs its object.
function Host.Attach(className, carrier)
  local object = setmetatable({}, assert(_G[className], "no script class " .. className))
  Host.Bind(object, carrier)
end

-- The bases, each with the component that carries its objects.
Class("Component").carrier = "ScriptBehaviour"
Class("Behaviour", Component)
Class("ScriptBehaviour", Behaviour)
Class("AwardCtrl", Component).carrier = "ScriptAward"
Class("UISuperGrid", Component).carrier = "ScriptGrid"
Class("UISuperGridItemCtrl", Component).carrier = "ScriptCell"
Class("UICollapsibleListItemCtrlBase", Component).carrier = "ScriptCollapsibleItem"
Class("UIDynamicListItemCtrlBase", Component).carrier = "ScriptDynamicItem"
Class("UICirculationRollingListItemBase", Component).carrier = "ScriptRollingItem"
Class("UIScrollLoopItemCtrlBase", Component).carrier = "ScriptLoopItem"
Class("UICircleScrollLoopItemBase", Component).carrier = "ScriptCircleItem"
Class("UIScrollPickerItemCtrlBase", Component).carrier = "ScriptPickerItem"
Class("UISubView", Component).carrier = "ScriptSubView"
Class("ActivityView", Component).carrier = "ScriptActivityView"
Class("LevelManagerBase", Component).carrier = "ScriptLevelManager"
Class("StaticDataCenterBase")

-- Declares the controller of the scene of this game state, and of the states that share it.
local controllers = {}
function LevelManager(name, state)
  controllers[Host.TakeOverController(state)] = name
  return Class(name, LevelManagerBase)
end
function Host.ControllerClass(kind) return controllers[kind] end

Class("IPropertyObject").mPropertyID = 0
function IPropertyObject:NotifyChanged(eventType, param) Host.NotifyChanged(self.mPropertyID, eventType, param) end
function IPropertyObject:ReleaseNotifys() Host.ReleaseNotifys(self.mPropertyID) end

-- `kind` is the name of a native class, or a script class. Of these only grid cells can be added.
function AddComponent(node, kind)
  if type(kind) == "string" then return node:AddComponent(kind) end
  if kind.super ~= UISuperGridItemCtrl then return nil end
  local carrier = node:AddComponent(kind.carrier)
  carrier.script = kind.className
  local cell = GetComponent(node, kind)
  if cell.OnWake then cell:OnWake() end
  return cell
end

-- A script class matches exactly, its subclasses don't.
function GetComponent(node, kind)
  if type(kind) == "string" then return node:GetComponents(kind)[1] end
  for _, object in ipairs(node:GetComponents(kind.carrier or "ScriptBehaviour")) do
    if getmetatable(object) == kind then return object end
  end
end

function Component:FindChild(name, from)
  from = from or self.node
  local found = from.name == name and from or from:FindInTree(name)
  if not found then Host.LogError("no node " .. name .. " below " .. from.name) end
  return found
end

-- As a layout binds a field: the first component of that kind at or below the node of that name.
function Component:FindComponent(kind, name, from)
  local function below(node)
    local found = GetComponent(node, kind)
    for _, child in ipairs(found and {} or node.children) do found = found or below(child) end
    return found
  end
  local node = self:FindChild(name, from)
  return node and below(node)
end

function Component:Label(name) return self:FindComponent("UILabel", name) end

-- Calls the method when the button of this name is pressed.
function Component:OnButton(name, method)
  self:FindComponent("UIButton", name):AddOnClickEvent(function() method(self) end)
end

-- Runs `body` as a coroutine until the component ends. It yields seconds to wait, or nothing for a frame.
function StartRoutine(component, body)
  local routine = {thread = coroutine.create(body)}
  component:StepRoutine(function()
    if routine.stopped then return false end
    local ok, seconds = coroutine.resume(routine.thread)
    if not ok then error(seconds, 0) end
    return coroutine.status(routine.thread) ~= "dead" and (seconds or true)
  end)
  return routine
end

function StopRoutine(routine) routine.stopped = true end
