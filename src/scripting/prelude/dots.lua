-- The dots: red marks on buttons behind which there is something new. A handler gets the payload as a list, or
-- nil, at once and after each change, until it is removed.

local dispatcher, listeners, close_listeners = {}, {}, {}
RedPointManager.eventDispatcher, RedPointManager.panelCloseDelegate = dispatcher, {}
function RedPointManager.GetInstance() return RedPointManager end

local function stop(listening, handler)
  if listening and listening[handler] then
    listening[handler]:End()
    listening[handler] = nil
  end
end

function dispatcher.RegisterEvent(key, handler)
  stop(listeners[key], handler)
  listeners[key] = listeners[key] or {}
  listeners[key][handler] = Host.ListenToDot(key, handler)
end
function dispatcher.UnRegisterEvent(key, handler) stop(listeners[key], handler) end
dispatcher.DispatchEvent, dispatcher.GetData = Host.DispatchDot, Host.DotData

-- The handler gets the id of each panel that the player closes.
function RedPointManager.panelCloseDelegate.Add(handler)
  stop(close_listeners, handler)
  close_listeners[handler] = Host.ListenToPanelClose(handler)
end
function RedPointManager.panelCloseDelegate.Remove(handler) stop(close_listeners, handler) end
