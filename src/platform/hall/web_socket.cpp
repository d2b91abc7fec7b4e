/*
 * Runs a text WebSocket client on libwebsockets without a thread of its own. Update has to be
 * called again and again, as the library connects, reads and writes inside it and reports through
 * OnEvent to the Connection, which fires the owner's signals. Send only queues a text until the
 * socket can be written. After closed has fired, a new WebSocket is needed to connect again.
 */
#include "platform/hall/web_socket.h"

#include <libwebsockets.h>

#include <deque>

#include "engine/text.h"

namespace game {

struct WebSocket::Connection {
  explicit Connection(WebSocket& owner, const std::string& url) : owner(owner) {
    lws_set_log_level(0, nullptr);  // its lines hold addresses
    lws_context_creation_info settings = {};
    settings.port = CONTEXT_PORT_NO_LISTEN;
    settings.protocols = kProtocols;
    // Lets the static OnEvent find its Connection from the library's context.
    settings.user = this;
    context = lws_create_context(&settings);

    // The parser puts terminators into this copy, and host and path point into it, so it must live
    // until the connect call below.
    std::string parts = url;  // is taken apart in place
    const char *scheme = nullptr, *host = nullptr, *path = nullptr;
    int port = 0;
    if (!context || lws_parse_uri(parts.data(), &scheme, &host, &port, &path) != 0) return;
    // The parser drops the leading slash: "/websocket/42" comes back as "websocket/42".
    const std::string full_path = Join("/", path);
    lws_client_connect_info info = {};
    info.context = context;
    info.address = info.host = info.origin = host;
    info.port = port;
    info.path = full_path.c_str();
    info.protocol = nullptr;
    info.local_protocol_name = kProtocols[0].name;
    info.pwsi = &socket;
    lws_client_connect_via_info(&info);
  }
  ~Connection() {
    // Destroying the context raises further events. With this set first, OnEvent drops them and
    // the owner hears nothing while it is being destroyed.
    ended = true;
    if (context) lws_context_destroy(context);
  }

  void End(std::string_view reason) {
    socket = nullptr;
    open = false;
    // Marked as ended before the signal, so closed fires at most once.
    if (!std::exchange(ended, true)) owner.closed(std::string(reason));
  }

  int On(lws* wsi, lws_callback_reasons reason, void* data, size_t size) {
    const std::string_view text(data ? static_cast<const char*>(data) : "", data ? size : 0);
    switch (reason) {
      case LWS_CALLBACK_CLIENT_ESTABLISHED:
        open = true;
        owner.opened();
        break;
      case LWS_CALLBACK_CLIENT_RECEIVE:
        // A message can come in pieces, such as "hel" and "lo", and is passed on when the last
        // fragment has no bytes left.
        incoming += text;
        if (lws_is_final_fragment(wsi) && lws_remaining_packet_payload(wsi) == 0)
          owner.received(std::exchange(incoming, {}));
        // An unfinished message of more than 1048576 bytes ends the connection, as -1 tells the
        // library to close it.
        return incoming.size() > kLongestMessage ? -1 : 0;
      case LWS_CALLBACK_CLIENT_WRITEABLE: return WriteNext(wsi);
      case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
      case LWS_CALLBACK_CLIENT_CLOSED: End(text); break;
      default: break;
    }
    return 0;
  }

  // Writes one message for each writable event, as the library requires, and asks for another
  // event while more are waiting.
  int WriteNext(lws* wsi) {
    if (outgoing.empty()) return 0;
    const std::string text = std::move(outgoing.front());
    outgoing.pop_front();
    std::string frame(LWS_PRE, '\0');  // room for the header
    frame += text;
    const int written =
        lws_write(wsi, reinterpret_cast<unsigned char*>(frame.data()) + LWS_PRE, text.size(), LWS_WRITE_TEXT);
    if (!outgoing.empty()) lws_callback_on_writable(wsi);
    // An error or a partial write closes the connection.
    return written < static_cast<int>(text.size()) ? -1 : 0;
  }

  static int OnEvent(lws* wsi, lws_callback_reasons reason, void*, void* data, size_t size) {
    auto* self = static_cast<Connection*>(lws_context_user(lws_get_context(wsi)));
    return self && !self->ended ? self->On(wsi, reason, data, size) : 0;
  }

  static constexpr size_t kLongestMessage = 1 << 20;
  static const lws_protocols kProtocols[];

  WebSocket& owner;
  lws_context* context = nullptr;
  lws* socket = nullptr;
  bool open = false, ended = false;
  std::string incoming;
  std::deque<std::string> outgoing;
};

// The receive buffer holds 4096 bytes, so longer messages arrive in pieces. The empty row ends the
// table.
const lws_protocols WebSocket::Connection::kProtocols[] = {{"text", OnEvent, 0, 1 << 12, 0, nullptr, 0},
                                                           {nullptr, nullptr, 0, 0, 0, nullptr, 0}};

WebSocket::WebSocket(const std::string& url) : connection_(std::make_unique<Connection>(*this, url)) {}
// Defined here because Connection is a complete type only in this file.
WebSocket::~WebSocket() = default;

bool WebSocket::IsOpen() const { return connection_->open; }

bool WebSocket::Send(std::string text) {
  if (!connection_->open) return false;
  connection_->outgoing.push_back(std::move(text));
  // True means queued: the text leaves during a later Update.
  lws_callback_on_writable(connection_->socket);
  return true;
}

void WebSocket::Update() {
  if (!connection_->context || connection_->ended) return;
  constexpr int kWithoutWaiting = -1;
  // The negative timeout returns at once when nothing is pending, so a frame is not held up.
  lws_service(connection_->context, kWithoutWaiting);
}

}  // namespace game
