-- Daily tasks with their chests, weekly tasks and achievements, as three tabs of one screen.

local DAILY, WEEKLY, ACHIEVEMENT = 1, 2, 3
local TAKEN, UNDER_WAY, DONE = 0, 1, 2
local OPENED, CAN_OPEN = 1, 2
local ACHIEVEMENT_STATUS = {[3] = DONE, [4] = TAKEN}  -- by ETaskState
local DAILY_TASKS = 38  -- the function
local PERIOD_OF_FUNCTION = {[DAILY_TASKS] = DAILY, [4] = ACHIEVEMENT, [212] = WEEKLY}
local ALL = 0  -- in place of a function, from the city's button for all tasks

-- A table of the scripts' own: how each kind of task looks, and where an achievement can be worked on.
local kinds
ILRStaticDataCenter = {}
function ILRStaticDataCenter.InitOneTable(name, bytes)
  if name ~= "TaskKindTemplateVO" then return end
  kinds = New(StaticDataCenterBase, bytes,
              {{"id", "Int"}, {"descId", "String"}, {"icon", "String"}, {"travel", "String"}, {"travelID", "Int"}})
end

-- Where no way names the tasks, those come first that can be collected.
local function period_of(functionID)
  if functionID and functionID ~= ALL then return PERIOD_OF_FUNCTION[functionID] or DAILY end
  for period = DAILY, ACHIEVEMENT do
    if DailyTaskDatacenter.IsHaveCanReceiveTask(period) then return period end
  end
  -- The city has another button for those of the day, once they are open.
  return functionID == ALL and RoleDataCenter.IsFunctionOpened(DAILY_TASKS) and ACHIEVEMENT or DAILY
end

local function kind_of(descId)
  for _, kind in ipairs(kinds and kinds.array or {}) do
    if kind.descId == descId then return kind end
  end
  return {icon = "items/scroll", travel = "", travelID = 0}
end

local SCREENS = {"City/DailyTaskPanel", "City/UITaskNewPanel"}

local function panel_of(way) return (way.travel:match("^[^,]*")) end

-- `way` is a row with the panel `travel` and the function `travelID` that must be open.
local function travel(way)
  if way.travelID ~= 0 and not RoleDataCenter.IsFunctionOpenedAndShowTips(way.travelID) then return end
  local returns = UIPanelManagerLocal.IsPanelOpen(panel_of(way))
  MUtils.OpenGotoLink(way.travel)
  if not returns then return end
  -- Back where the player came from, the way on is what it was before.
  for _, screen in ipairs(SCREENS) do UIPanelManagerLocal.ClosePanel(screen, false) end
end

local function daily_line(task)
  local row = task.tmpl
  return {
    id = row.id, step = row.id, text = TextOf(row.descId, row.times), status = task:GetTaskStatus(),
    rewards = task.rewards, points = row.points,
    count = task.taskDailyData.count, goal = row.times, icon = kind_of(row.descId).icon, way = row,
    claim = function()
      DailyTaskDatacenter.SetCurRewardTask(task)
      CGMessage.Send("CG_TaskDaily_Reward", {taskId = row.id})
    end,
  }
end

local function achievement_line(task)
  local state, kind = task.serverData, kind_of(task.templetaData.depictID)
  return {
    id = task.templetaData.depictID, step = state.taskId,
    text = TextOf(task.templetaData.depictID, task.templetaData.value2), rewards = task.rewards, points = 0,
    status = ACHIEVEMENT_STATUS[state.taskState] or UNDER_WAY, count = state.count, goal = state.maxCount,
    icon = kind.icon, way = kind,
    claim = function() CGMessage.Send("CG_Task_CommitTask", {taskId = state.taskId}) end,
  }
end

local function lines_of(period)
  local lines = {}
  if period == ACHIEVEMENT then
    for i, task in ipairs(TaskDataCenter.GetAllTaskList()) do lines[i] = achievement_line(task) end
    return lines
  end
  for _, task in ipairs(DailyTaskDatacenter.GetDailyTaskList()) do
    if task.tmpl.missionType == period then lines[#lines + 1] = daily_line(task) end
  end
  return lines
end

local claimed  -- here, since the player came: the last step of each line

-- Such a line stays above those that lead elsewhere, and doesn't do so itself. Otherwise the next tap would go there.
local function keep_claimed(lines)
  local ready, kept, others = {}, {}, {}
  for _, line in ipairs(lines) do
    local step = claimed[line.id]
    line.stays = step and line.status ~= DONE and (line.status == TAKEN or line.step ~= step)
    table.insert(line.status == DONE and ready or line.stays and kept or others, line)
  end
  table.move(kept, 1, #kept, #ready + 1, ready)
  return table.move(others, 1, #others, #ready + 1, ready)
end

local function show_progress(owner, count, goal)
  local bar = owner:FindComponent("UIProgressBar", "progress")
  bar.value = math.min(1, count / math.max(goal, 1))
  owner:FindComponent("UILabel", "caption", bar.node).text = TextOf("Task_Progress", math.min(count, goal), goal)
end

Class("TaskItem", UISuperGridItemCtrl)

function TaskItem:OnWake()
  self:OnButton("claim", function()
    claimed[self.line.id] = self.line.step
    self.line.claim()
  end)
  self:OnButton("go", function() travel(self.line.way) end)
end

function TaskItem:SetInfo(line)
  local has_way = not line.stays and Host.HasPanel(panel_of(line.way))
  self.line = line
  self:FindComponent("UISprite", "kind").sprite = line.icon
  self:Label("goal").text = line.text
  self:Label("points").text = line.points > 0 and TextOf("Task_Points", line.points) or ""
  show_progress(self, line.count, line.goal)
  self:FindComponent("AwardGridCtrl", "awards"):ShowAwards(line.rewards)
  self:FindChild("claim"):SetActive(line.status == DONE)
  self:FindChild("go"):SetActive(line.status == UNDER_WAY and has_way)
  self:FindChild("underWay"):SetActive(line.status == UNDER_WAY and not has_way)
  self:FindChild("taken"):SetActive(line.status == TAKEN)
end

Class("TaskChest", UIComponent)

function TaskChest:_OnInit()
  self:GetComponent("UIButton"):AddOnClickEvent(function()
    if DailyTaskDatacenter.GetBoxStatus(self.id) == CAN_OPEN then
      CGMessage.Send("CG_TaskDaily_IntegrationReward", {rewardId = self.id})
    else
      UIPanelManagerLocal.OpenPanel("City/DailyTaskBoxAwardPanel", {self.id})
    end
  end)
end

function TaskChest:Show(row)
  local status = DailyTaskDatacenter.GetBoxStatus(row.id)
  local node = self.sceneObject
  self.id = row.id
  GetComponent(node:Find("box"), "UISprite").sprite =
      status == OPENED and "items/chest_open" or status == CAN_OPEN and "items/chest_gold" or "items/chest_wood"
  GetComponent(node:Find("needed"), "UILabel").text = tostring(row.code)
  node:FindInTree("ready"):SetActive(status == CAN_OPEN)
end

Class("TaskScreen", ILRPanelBase)

function TaskScreen:_OnInit()
  self.grid, self.sample = self:FindComponent("UISuperGrid", "tasks"), self:FindChild("taskItem")
  self.tabs = self:FindComponent("UITabCtrl", "periods")
  self.tabs.OnTabSelected = function() self:Redraw(true) end
  self.chests = {}
  for i, node in ipairs(self:FindChild("chests").children) do self.chests[i] = self:Create(TaskChest, node) end
  self:OnButton("claimAll", function()
    CGMessage.Send("CG_OneKeyGetTaskAward", {oneKeyType = self.tabs.curSelect + 1})
  end)
end

function TaskScreen:_OnOpen(args)
  local functionID = type(args) == "table" and args[1] or args  -- a way from an item's sources names it twice
  claimed = {}
  self.tabs:SelectTab(period_of(functionID) - 1)
  for _, change in ipairs({"DailyTaskIntegral", "DailyTaskUpdate", "DailyTaskReward"}) do
    self:Listen(EmDataType[change], function() self:Redraw() end)
  end
  self:Watch(EmDataType.PLAYER_ALL_TASK, self.Redraw)
end

function TaskScreen:Redraw(fromTop)
  if fromTop then claimed = {} end
  local period = self.tabs.curSelect + 1
  local lines = keep_claimed(lines_of(period))
  self.grid:SetInfoList(lines, self.sample, false, fromTop)
  local ready = DailyTaskDatacenter.IsHaveCanReceiveTask(period)
  local note = period == ACHIEVEMENT and #lines > 0 and TextOf("Task_AchievementNote") or ""
  self:FindChild("claimAll"):SetActive(ready)
  self:FindChild("below"):SetActive(ready or period == DAILY or note ~= "")
  self:FindChild("day"):SetActive(period == DAILY)
  self:Label("note").text = note

  local rows = StaticDataCenter.GetAll("dailychestTemplateVO")
  for i, chest in ipairs(self.chests) do
    chest.Hide = rows[i] ~= nil
    if rows[i] then chest:Show(rows[i]) end
  end
  self:Label("dayPoints").text = TextOf("Task_DayPoints", DailyTaskDatacenter.GetIntegral())
end

Panel("City/UITaskNewPanel", TaskScreen)
Panel("City/DailyTaskPanel", TaskScreen)
function DailyTaskPanel:_OnOpen() TaskScreen._OnOpen(self, DAILY_TASKS) end

Panel("City/DailyTaskBoxAwardPanel")

function DailyTaskBoxAwardPanel:_OnOpen(id)
  local row = id and StaticDataCenter.GetTemplateVO("dailychestTemplateVO", id, true) or StaticDataCenter.GetAll("dailychestTemplateVO")[1]
  local opened = DailyTaskDatacenter.GetBoxStatus(row.id) == OPENED
  self:Label("condition").text = opened and TextOf("Task_ChestOpened") or TextOf("Task_ChestNeeds", row.code)
  self:FindComponent("AwardGridCtrl", "contents"):ShowAwards(DailyTaskDatacenter.GetBoxRewards(row.id))
end
