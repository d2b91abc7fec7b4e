-- Requests, answers and tables: those of the game by their names, a script's own by their bytes.

local function codec(class, order, formats)
  Class(class .. "Reader")
  local reader = _G[class .. "Reader"]
  function reader:Construct(bytes) self.bytes, self.at = bytes, 1 end
  for kind, format in pairs(formats) do
    reader["Read" .. kind] = function(self)
      local value, next = string.unpack(order .. format, self.bytes, self.at)
      self.at = next
      return value
    end
  end
  return reader
end

local wire = {Byte = "B", Short = "i2", Int = "i4", Long = "i8", String = "s4"}
codec("Msg", ">", wire)

Class("MsgWriter")
function MsgWriter:Construct(id) self.id, self.parts = id, {} end
for kind, format in pairs(wire) do
  MsgWriter["Write" .. kind] = function(self, value)
    table.insert(self.parts, string.pack(">" .. format, value or (kind == "String" and "" or 0)))
    return self
  end
end

function MsgWriter:WriteOptional() return self:WriteShort(0) end  -- requests bring no optional block

local function send(writer, needWait, ended)
  Host.SendPackage(writer.id, table.concat(writer.parts), needWait ~= false, ended)
end

-- ended(done, feedback) is called once, however the request ends.
function MsgWriter:SendPackage(needWait, ended) send(self:WriteOptional(), needWait, ended) end

function MsgWriter:WriteRecord(values, fields)
  for _, field in ipairs(fields) do
    local name, kind, inner = field[1], field[2], field[3]
    local value, item = values and values[name], kind:match("^(%a+)List$")
    if name == "transactionId" then value = value or Host.NewTransaction(self.id) end
    if item then
      self:WriteInt(value and #value)
      for _, each in ipairs(value or {}) do self["Write" .. item](self, each, inner) end
    else
      self["Write" .. kind](self, value, inner)
    end
  end
end

Class("CGMessage")

-- CGMessage.Send("CG_Read_Mail", {mailId = 7}); fields that are left out are 0 or empty.
function CGMessage.Send(name, values, ended)
  local writer = New(MsgWriter, Host.MessageId(name))
  writer:WriteRecord(values, Host.MessageFields(name))
  send(writer, true, ended)
end

-- A receiver names its answers in CollectObservers; making one registers them, in place of the game's own.
Class("GCMessage")
function GCMessage:Construct() self:CollectObservers() end
function GCMessage:CollectObservers() end

function GCMessage:Register(id, receive)
  Host.RegisterReceiver(id, function(bytes) receive(New(MsgReader, bytes)) end)
end

local SUCCESS = 1000  -- any other feedback is a refusal

-- For an answer that the game knows: `receive` gets the message, unless it is a refusal.
function GCMessage:RegisterAnswer(name, receive)
  Host.RegisterReceiver(Host.MessageId(name), function(bytes)
    local answer = Host.ReadAnswer(name, bytes)
    if self:Accepts(answer.feedback or SUCCESS, answer.transactionId) then receive(answer) end
  end)
end

-- Tells the request's sender the outcome, and the player a refusal.
function GCMessage:Accepts(feedback, transactionId)
  Host.ReceiveFeedback(feedback, transactionId)
  return not MUtils.ShowGCMessageError(feedback)
end

codec("Table", "<", {Int = "i4", Long = "i8", Float = "f", Double = "d", Byte = "B"})
function TableReader:ReadBool() return self:ReadByte() ~= 0 end
function TableReader:ReadString()
  local size, shift = 0, 0
  repeat
    local byte = self:ReadByte()
    size, shift = size | (byte & 127) << shift, shift + 7
  until byte < 128
  local text, next = string.unpack("c" .. size, self.bytes, self.at)
  self.at = next
  return text
end

-- Reads a table of the scripts' own. `columns` is {{"id", "Int"}, {"name", "String"}, ...}; the first is the key.
function StaticDataCenterBase:Construct(bytes, columns)
  local reader = New(TableReader, bytes)
  self.array, self.dict, self.key = {}, {}, columns[1][1]
  for i = 1, reader:ReadInt() do
    local row = {}
    for _, column in ipairs(columns) do row[column[1]] = reader["Read" .. column[2]](reader) end
    self.array[i] = row
  end
  StaticDataCenter.AddDataCenterIntoList(self)
end
function StaticDataCenterBase:Clear() self.dict = {} end
function StaticDataCenterBase:Init()
  for _, row in ipairs(self.array) do self.dict[row[self.key]] = self.dict[row[self.key]] or row end
end
function StaticDataCenterBase:GetTemplateVO(id) return self.dict[id] end
