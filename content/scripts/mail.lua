-- The mailbox: letters at the left, the chosen one at the right.

local UNREAD, COLLECTED = 1, 3
local UNITS = {{86400000, "Mail_DaysAgo"}, {3600000, "Mail_HoursAgo"}, {60000, "Mail_MinutesAgo"}}

local function age(email)
  local passed = SystemDataCenter.GetServerTime() - email.createtime
  for _, unit in ipairs(UNITS) do
    if passed >= unit[1] then return TextOf(unit[2], passed // unit[1]) end
  end
  return TextOf("Mail_JustNow")
end

-- Its values may be text keys, too: those that begin with "$".
local function words(email)
  local values = {}
  for i, value in ipairs(email.contentParamList) do
    values[i] = value:sub(1, 1) == "$" and Host.TextOrItself(value:sub(2), {}) or value
  end
  return Host.TextOrItself(email.content, values)
end

local function title(email) return Host.TextOrItself(email.title, email.titleParamList) end
local function holds_gifts(email) return email.status ~= COLLECTED and #email.rewardDataList > 0 end
local function waits(email) return email.status == UNREAD or holds_gifts(email) end

Class("MailItem", UISuperGridItemCtrl)

function MailItem:SetInfo(mail, index)
  self.email = mail.email
  self:Label("subject").text = title(self.email)
  self:Label("age").text = age(self.email)
  self:FindComponent("UISprite", "icon").sprite = holds_gifts(self.email) and "items/gift" or "items/letter"
  self:FindChild("waits"):SetActive(waits(self.email))
  self:SetSelectedState(index == self.rootGrid.selectedIndex)
end

function MailItem:SetSelectedState(selected) self:FindChild("chosen"):SetActive(selected) end

Panel("City/MailPanel")

function MailPanel:_OnInit()
  self.grid = self:FindComponent("UISuperGrid", "letters")
  self.sample = self:FindChild("mailItem")
  self.grid:SetItemCallbackAction(function(cell) self:Choose(cell.email) end)
  self:OnButton("collect", self.Collect)
  self:OnButton("collectAll", function() CGMessage.Send("CG_Receive_All_Annex") end)
  self:OnButton("deleteRead", function() CGMessage.Send("CG_Delete_Email") end)
end

function MailPanel:_OnOpen()
  self.key = nil
  self.from_top = true
  self.known = false
  for _, change in ipairs({"GET_MAIL_LIST", "UPDATE_MAIL_LIST", "CHECK_MAIL"}) do
    self:Listen(EmDataType[change], self.OnMails)
  end
  self:Listen(EmDataType.CHECK_ANNEX, self.OnCollected)
  -- Shown once the letters are known, which may be at once.
  for _, name in ipairs({"desk", "collectAll", "deleteRead"}) do self:FindChild(name):SetActive(false) end
  MailDataCenter.CheckMailList(true)
  StartRoutine(self, function()
    while true do
      coroutine.yield(60)  -- the letters grow older
      if self.known then self:Redraw() end
    end
  end)
end

function MailPanel:OnMails()
  self.known = true
  self:Redraw()
end

-- What holds gifts waits until they are collected, and keeps its place above what is read.
function MailPanel:Choose(email)
  self.key = email.key
  if email.status == UNREAD and not holds_gifts(email) then
    CGMessage.Send("CG_Read_Email", {key = email.key})
  end
  self:Redraw()
end

function MailPanel:Collect() CGMessage.Send("CG_Receive_Annex", {key = self.key}) end

function MailPanel:OnCollected(answer)
  MUtils.ShowRewards(answer.rewardDataList)
  self:Redraw()
end

function MailPanel:Redraw()
  local mails = MailDataCenter.Mails()
  local chosen, any_gifts, any_done
  for i, mail in ipairs(mails) do
    if mail.email.key == self.key then chosen = i end
    any_gifts = any_gifts or holds_gifts(mail.email)
    any_done = any_done or (mail.email.status ~= UNREAD and not holds_gifts(mail.email))
  end
  if not chosen and mails[1] then return self:Choose(mails[1].email) end

  self.grid:SetInfoList(mails, self.sample, false, self.from_top)
  self.from_top = false
  self:FindChild("collectAll"):SetActive(any_gifts)
  self:FindChild("deleteRead"):SetActive(any_done)
  self:FindChild("desk"):SetActive(chosen ~= nil)
  if not chosen then return end
  self.grid:NotifySelect(chosen - 1)
  self:ShowLetter(mails[chosen].email)
end

function MailPanel:ShowLetter(email)
  self:Label("heading").text = title(email)
  self:Label("words").text = words(email)
  self:FindChild("gifts"):SetActive(#email.rewardDataList > 0)
  self:FindComponent("AwardGridCtrl", "gifts"):ShowAwards(email.rewardDataList)
  self:FindChild("collect"):SetActive(holds_gifts(email))
  self:FindChild("collected"):SetActive(email.status == COLLECTED)
end
