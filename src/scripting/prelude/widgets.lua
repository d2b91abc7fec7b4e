-- Wrappers of the common widgets. Their properties pass straight through.

-- `properties` maps a wrapper's property to the widget's member.
local function wrapper(name, super, field, kind, properties)
  local class = Class(name, super)
  function class:_OnInit()
    super._OnInit(self)
    self[field] = self:GetComponent(kind)
  end
  for property, member in pairs(properties) do
    class["get_" .. property] = function(self) return self[field][member] end
    class["set_" .. property] = function(self, value) self[field][member] = value end
  end
end

wrapper("GameWidget", UIComponent, "widget", "UIWidget",
        {width = "width", height = "height", color = "color", alpha = "alpha", depth = "depth"})
wrapper("GameImage", GameWidget, "sprite", "UISprite",
        {spriteName = "sprite", fillAmount = "fill", gray = "gray", mainTexture = "mainTexture"})
wrapper("GameLabel", GameWidget, "label", "UILabel", {text = "text", fontSize = "fontSize"})
wrapper("GameTexture", GameWidget, "texture", "UITexture", {mainTexture = "texture", fillAmount = "fill"})
wrapper("GameSlider", UIComponent, "slider", "UISlider", {value = "value"})
wrapper("GameTable", UIComponent, "table", "UITable", {})
wrapper("GameButton", UIComponent, "button", "UIButton", {})

function GameTexture:MakePixelPerfect() self.texture:MakePixelPerfect() end

function GameTable:Reposition() self.table:Reposition() end
function GameTable:set_repositionNow(now)
  if now then self.table:RepositionLater() end
end

function GameButton:AddOnClickEvent(action) self.button:AddOnClickEvent(action) end
function GameButton:ClearOnClickEvent() self.button:ClearOnClickEvent() end
for _, name in ipairs({"AddClickAction", "AddHoverMouseOverAction", "AddHoverMouseOutAction"}) do
  GameButton[name] = function(self, action) ExtGetUICompent[name](self.sceneObject, action) end
end

-- The grid of script panels keeps no items, only their count: onShowItem(node, index) tells which one a cell
-- shows now, counted from 0. Scrolling, selection and effects are those of `customGrid`.
Class("UICustomGridItemCtrl", UIComponent)
function UICustomGridItemCtrl:SetSelectedState() end
function UICustomGridItemCtrl:SetInfo() end

wrapper("GameCustomGrid", UIComponent, "customGrid", "UISuperGrid", {})
GameCustomGrid.count, GameCustomGrid.varyH = 0, false

local function wrapper_of(node) return ExtGetUICompent.ToSceneObjectCompent(UICustomGridItemCtrl, node) end

-- The native cell behind each wrapper.
Class("CustomGridCell", UISuperGridItemCtrl)

function CustomGridCell:SetInfo(_, index)
  local grid = ExtGetUICompent.ToSceneObjectCompent(GameCustomGrid, self.rootGrid.node)
  local cell = wrapper_of(self.node)
  if not cell then
    cell = New(grid.cellClass)
    ExtGetUICompent.CreateUICompent(cell, self.node)
    table.insert(grid.cells, cell)
    if grid.items then cell:SetInfo({mDataBase = grid.items[index + 1], mDataIndex = index}) end
  end
  cell.rootGrid = grid
  if not grid.varyH then cell.cellWidth, cell.cellHeight = self.rootGrid.cellWidth, self.rootGrid.cellHeight end
  if grid.onShowItem and not grid.silent then grid.onShowItem(self.node, index) end
  if grid.varyH then self:SetCellSize(cell.cellWidth, cell.cellHeight) end
end

function CustomGridCell:SetSelectedState(selected) wrapper_of(self.node):SetSelectedState(selected) end

function GameCustomGrid:get_objectCount() return #self.customGrid.itemObjList end
function GameCustomGrid:get_itemObjList()
  local nodes = self.customGrid.itemObjList
  for i, cell in ipairs(nodes) do nodes[i] = cell.node end
  return nodes
end

function GameCustomGrid:SetRestCount(count, varyH) self.count, self.varyH = count, varyH or false end

-- Wrappers whose cells the grid has given up are closed.
local function drop_surplus(grid)
  local pool = {}
  for _, node in ipairs(grid.itemObjList) do pool[wrapper_of(node) or node] = true end
  for i = #grid.cells, 1, -1 do
    if not pool[grid.cells[i]] then table.remove(grid.cells, i):Destroy() end
  end
end

-- With a reset the cells are bound without onShowItem.
function GameCustomGrid:RestPosAndEffect(bResetPos)
  local indices = {}
  for i = 1, self.count do indices[i] = i - 1 end
  self.silent = bResetPos
  local ok, failure = pcall(self.customGrid.SetInfoList, self.customGrid, indices, self.template, self.varyH, bResetPos)
  self.silent = false
  if not ok then error(failure, 0) end
  drop_surplus(self)
end

local function prepare(grid, class, items, count, template, varyH)
  if not GetComponent(template, CustomGridCell) then AddComponent(template, CustomGridCell) end
  grid.cells = grid.cells or {}
  grid.cellClass, grid.items, grid.template = class, items, template
  grid:SetRestCount(count, varyH)
end

function GameCustomGrid:CreateItem(class, count, template, varyH, bResetPos)
  prepare(self, class, nil, count, template, varyH)
  self:RestPosAndEffect(bResetPos)
end

-- Only new cells get SetInfo.
function GameCustomGrid:CreateItems(class, items, template, varyH, bResetPos)
  prepare(self, class, items, #items, template, varyH)
  if bResetPos then self.customGrid:ResetPosition() end
  self:RestPosAndEffect(false)
end

function GameCustomGrid:ClearObjList(isDestroy)
  self.customGrid:ClearObjList(isDestroy)
  if not self.cells then return end
  if isDestroy then return drop_surplus(self) end
  for _, cell in ipairs(self.cells) do cell.Hide = false end
end
