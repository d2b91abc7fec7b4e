-- What a layout hands to a script by name: Properties(node) reads its UIPropertyData, Fields(node) its
-- UIFieldInfos. Vectors and colours are lists of numbers.

local function numbers(count, default)
  return function(text)
    local parts = {}
    for part in text:gmatch("[^,]+") do parts[#parts + 1] = assert(tonumber(part), "no number: " .. part) end
    if text ~= "" and #parts < count then error(count .. " numbers are needed: " .. text) end
    for i = 1, count do parts[i] = parts[i] or default end
    return {table.unpack(parts, 1, count)}
  end
end

local readers = {
  String = function(text) return text end,
  Color = numbers(4, 1), Vector2 = numbers(2, 0), Vector3 = numbers(3, 0), Vector4 = numbers(4, 0),
}

-- A name that stands several times makes an array. Destroyed nodes are left out.
local function named(name, names, entries)
  local found = {}
  for i, each in ipairs(names) do
    if each == name then found[#found + 1] = entries[i] end
  end
  return found
end

Class("UIPropertyData")

function Properties(node)
  local properties = New(UIPropertyData)
  properties.entries = assert(GetComponent(node, "UIPropertyData"), "no UIPropertyData on " .. node.name)
  return properties
end

for kind, read in pairs(readers) do
  UIPropertyData["Find" .. kind] = function(self, name)
    return read(named(name, self.entries.names, self.entries.values)[1] or "")
  end
  UIPropertyData["Find" .. kind .. "Array"] = function(self, name)
    local values = named(name, self.entries.names, self.entries.values)
    for i, text in ipairs(values) do values[i] = read(text) end
    return (kind ~= "String" or values[1]) and values or nil
  end
end

function UIPropertyData:FindGameObjectArray(name) return named(name, self.entries.nodeNames, self.entries.nodes) end
function UIPropertyData:FindGameObject(name) return self:FindGameObjectArray(name)[1] end
function UIPropertyData:FindComponent(kind, name) return self:FindComponentArray(kind, name)[1] end
function UIPropertyData:FindComponentArray(kind, name)
  local components = {}
  for i, node in ipairs(self:FindGameObjectArray(name)) do components[i] = GetComponent(node, kind) end
  return components
end

-- The type rules. A type is the name of a value type or of a component class; a list's is {element's type}.
UIFieldTools = {
  AllTypeList = {"int", "float", "long", "string", "bool", "Vector2", "Vector3", "Color", "UIButton", "UIButton3",
                 "FBButton", "UISprite", "UILabel", "UISlider", "UITable", "UITabCtrl", "UIParticleEffect",
                 "UISuperGrid", "UIScrollView", "UIToggle", "PartsAnimationCtrl", "UICustomGrid", "UIWidget", "UIGrid",
                 "ParticleSystem", "BoxCollider", "GameObject", "Transform"},
  ButtonTypes = {"UIButton3", "UIButton", "FBButton"},
}
local Tools = UIFieldTools

local function listed(list, name)
  for _, each in ipairs(list) do
    if each == name then return each end
  end
end

local function script_class(name)
  local class = rawget(_G, name)
  return type(class) == "table" and class.carrier and class or nil
end

local function is_component(name) return script_class(name) ~= nil or #Host.ClassesOf(name) > 0 end

-- Of the classes above a native one, the nearest has the most above itself.
local function base_name(name)
  if #Host.ClassesOf(name) == 0 then return script_class(name).super.className end
  local base, rank = nil, 0
  for _, other in ipairs(Host.ClassesOf(name)) do
    local above = other ~= name and #Host.ClassesOf(other) or 0
    if above > rank then base, rank = other, above end
  end
  return base
end

function Tools.GetTypeByName(name) return listed(Tools.AllTypeList, name) or listed({"double"}, name) end
function Tools.IsButtonComponent(name) return listed(Tools.ButtonTypes, name) ~= nil end
function Tools.GetFieldElementType(kind) return type(kind) == "table" and kind[1] or kind end
function Tools.IsEngineObject(name) return name == nil or name == "GameObject" or name == "Transform" or is_component(name) end

function Tools.IsLogicScript(name)
  return not Tools.GetTypeByName(name) and is_component(name) and name ~= "UIFieldInfos" and not Host.IsWidgetClass(name)
end

-- An enumeration's values are of the type "int".
function Tools.IsLegalType(name) return Tools.GetTypeByName(name) ~= nil or Tools.IsLogicScript(name) end

function Tools.GetFieldNameHash(fields)
  local names = {}
  for _, field in ipairs(fields and fields.FieldItemList or {}) do names[field.FieldName] = true end
  return names
end

function Tools.GetBehaviourScripts(node)
  local names = {}
  for _, component in ipairs(Host.Components(node)) do
    local name = type(component) == "table" and component.className or Host.ClassName(component)
    if Tools.IsLogicScript(name) then
      local base = base_name(name)
      names[#names + 1] = name
      if not listed({"Component", "Behaviour", "ScriptBehaviour"}, base) then names[#names + 1] = base end
    end
  end
  return names
end

-- Of a list, the first element that is there.
function Tools.GetFieldValue(name, behaviour)
  if not Host.IsAlive(behaviour) then return nil end
  local value = behaviour[name]
  if type(value) ~= "table" or getmetatable(value) then return value end
  local first = math.huge
  for index in pairs(value) do first = math.min(first, index) end
  return value[first]
end

function Tools.ConvertFieldName(name)
  if not name:find("[%a_\128-\255]") then return "" end
  return name:sub(1, 1):lower() .. name:sub(2)
end

local function type_of(value)
  if Host.IsObject(value) then return Host.IsNode(value) and "GameObject" or Host.ClassName(value) end
  if type(value) == "table" then return ({nil, "Vector2", "Vector3", "Color"})[#value] end
  return ({integer = "int", float = "float", string = "string", boolean = "bool"})[math.type(value) or type(value)]
end

local function zero(kind)
  return ({int = 0, long = 0, float = 0.0, double = 0.0, bool = false, Vector2 = {0, 0}, Vector3 = {0, 0, 0},
           Color = {0, 0, 0, 0}})[kind]
end

-- Scripts have one kind of integer and one of fraction, so the wide types keep their width.
local narrow = {long = "int", double = "float"}

function Tools.GetValue(kind, value)
  if type_of(value) == (narrow[kind] or kind) then return value end
  return zero(kind)
end

local slots = {int = "IntValue", long = "IntValue", float = "FloatValue", double = "FloatValue", string = "StringValue",
               bool = "BooleanValue", Vector2 = "Vector2Value", Vector3 = "Vector3Value", Color = "ColorValue"}

Class("UIFieldValue").BooleanValue = false
function UIFieldValue:Construct() self:Clear() end

function UIFieldValue:Clear()
  self.Vector2Value, self.Vector3Value, self.ColorValue = zero("Vector2"), zero("Vector3"), {1, 1, 1, 1}
  self.IntValue, self.FloatValue, self.StringValue, self.ObjectValue, self.ListValue = 0, 0.0, nil, nil, nil
end

function UIFieldValue:GetValue(typeName)
  if slots[typeName] then return self[slots[typeName]] end
  return Host.IsAlive(self.ObjectValue) and self.ObjectValue or nil
end

function UIFieldValue:SetValue(typeName, value)
  if slots[typeName] then
    self[slots[typeName]] = Tools.GetValue(typeName, value)
  else
    self.ObjectValue = Host.IsObject(value) and value or nil
  end
end

Class("UIFieldData")

function UIFieldData:Construct(typeName, fieldName)
  self.TypeName, self.FieldName = typeName or "", fieldName
  self:ClearData()
end

function UIFieldData:ClearData()
  self.FieldValue, self.FieldTypeName = New(UIFieldValue), ""
  for _, flag in ipairs({"IsArray", "IsList", "IsLogicScript", "UseHotfixScript", "IsEnum", "IsGetUIPanelBase",
                         "IsIgnoreGenerate"}) do
    self[flag] = false
  end
end

function UIFieldData:get_Value() return self.FieldValue:GetValue(self.TypeName) end
function UIFieldData:set_Value(value)
  if self.TypeName == "" then self.TypeName = type_of(value) or "" end
  self.FieldValue = self.FieldValue or New(UIFieldValue)
  self.FieldValue:SetValue(self.TypeName, value)
end
function UIFieldData:get_GetElementTypeName() return self.IsLogicScript and self.FieldValue.StringValue or self.TypeName end

EToILRItemType = {Button = 0, UITabCtrls = 1, ButtonMessage = 2}

-- A control that a script hooks: ComponentObj, ScriptType, FieldData, HashKey, ItemType, Item and Parameters.
Class("ToILRItemInfos").ItemType = EToILRItemType.Button
function ToILRItemInfos:get_FieldName() return self.FieldData.FieldName end

Class("UIFieldInfosData")
function UIFieldInfosData:Construct(className) self.ClassName, self.FieldItemList, self.ToILRItemList = className, {}, {} end

local function parse(typeName, text)
  if typeName == "bool" then return text == "true" end
  if typeName == "string" then return text end
  if readers[typeName] then return readers[typeName](text) end
  local number = numbers(1, 0)(text)[1]
  return slots[typeName] == "FloatValue" and number + 0.0 or number
end

-- A declaration is "int gap", or "UILabel[] titles" for each element of a list.
local function declare(fields, declaration, entry)
  local typeName, brackets, name = declaration:match("^([%w_]+)(%[?%]?) ([%w_]+)$")
  assert(typeName and Tools.IsLegalType(typeName), "no field can be declared as " .. declaration)
  local field = fields.FieldItemList[#fields.FieldItemList]
  if not (field and field.IsList and field.FieldName == name and field.FieldTypeName == typeName .. brackets) then
    field = New(UIFieldData, typeName, name)
    field.FieldTypeName, field.IsList = typeName .. brackets, brackets ~= ""
    field.IsLogicScript = Tools.IsLogicScript(typeName)
    field.UseHotfixScript = field.IsLogicScript and #Host.ClassesOf(typeName) == 0
    field.FieldValue.StringValue = field.IsLogicScript and typeName or nil
    field.FieldValue.ListValue = field.IsList and {} or nil
    table.insert(fields.FieldItemList, field)
  end
  if slots[typeName] then entry = parse(typeName, entry or "") end
  if field.UseHotfixScript and entry then entry = GetComponent(entry, script_class(typeName)) end
  local value = field.IsList and New(UIFieldValue) or field.FieldValue
  value:SetValue(typeName, entry)
  if field.IsList then table.insert(field.FieldValue.ListValue, value) end
end

Class("UIFieldInfos", UIFieldInfosData)

function Fields(node)
  local entries = assert(GetComponent(node, "UIFieldInfos"), "no UIFieldInfos on " .. node.name)
  local fields, values, nodes = New(UIFieldInfos, entries.className), entries.values, entries.nodes
  fields.node = node
  for i, declaration in ipairs(entries.names) do declare(fields, declaration, values[i]) end
  for i, declaration in ipairs(entries.nodeNames) do declare(fields, declaration, nodes[i]) end
  return fields
end

local function field_named(fields, name)
  for _, field in ipairs(fields.FieldItemList) do
    if field.FieldName == name then return field end
  end
end

-- `kind` is a type's name or a script class.
local function as(kind, field, value)
  if value == nil then return zero(kind) end
  if Host.IsNode(value) and field.TypeName ~= "GameObject" and field.TypeName ~= "Transform" then
    return GetComponent(value, kind)
  end
  if kind ~= field.TypeName and not IsA(value, kind) then error("the field is of another type", 0) end
  return value
end

function UIFieldInfos:Find(kind, name)
  local field = field_named(self, name)
  if not field then return zero(kind) end
  local ok, result = pcall(as, kind, field, field.Value)
  if ok then return result end
  Host.LogError(self.node.name .. ", field " .. name .. " of type " .. field.TypeName .. ": " .. result)
  return zero(kind)
end

function UIFieldInfos:FindList(kind, name)
  local field, list = field_named(self, name), {}
  if not field or not field.IsList then return nil end
  for i, element in ipairs(field.FieldValue.ListValue) do
    local ok, result = pcall(as, kind, field, element:GetValue(field.TypeName))
    if not ok then
      Host.LogError(self.node.name .. ", field " .. name .. " of type " .. field.TypeName .. ": " .. result)
      return nil
    end
    list[i] = result
  end
  return list
end
