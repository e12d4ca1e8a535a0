// The server that several players share, with the broker for their rooms; `usage` says what the command line may ask for.
#include <csignal>
#include <iostream>

#include "engine/data/Files.h"
#include "engine/data/Localization.h"
#include "engine/data/Text.h"
#include "engine/data/content/Content.h"
#include "engine/device/FolderClaim.h"
#include "server/SharedServer.h"

namespace {

using namespace std::chrono_literals;
using Radez::QV::Server::SharedServer;

constexpr const char* usage = R"(The server of Night of Gold, for players who play together

  --address NAME       under which other machines find this one; without it, only this machine can join. A game keeps a player for
                       each address, so that under a new one everybody begins anew, or brings his journey with a transfer code
  --listen ADDRESS     listens there, where that is not the same (behind a router: 0.0.0.0)
  --port N             of the game server; the broker takes the next one (8470; 0: any that are free)
  --certificate FILE   speaks TLS, with this certificate for the address
  --key FILE           and its key
  --data FOLDER        for the players' records and the broker's files (local/server)
  --logins SECONDS     for which a login to the rooms is good; a game renews it after half of them (600)

A certificate of your own making (for a name, DNS: in place of IP:):
  openssl req -x509 -newkey rsa:3072 -nodes -days 3650 -subj /CN=server -addext subjectAltName=IP:192.168.1.5 \
    -keyout local/server.key -out local/server.crt
)";

SharedServer::Settings Read(std::span<char*> arguments) {
  SharedServer::Settings settings{.Folder = "local/server", .Content = "build/content", .Port = 8470};
  for (std::size_t i = 0; i < arguments.size(); i += 2) {
    const std::string name = arguments[i];
    if (i + 1 == arguments.size()) throw std::invalid_argument(name + " needs a value, or is unknown");
    const std::string value = arguments[i + 1];
    if (name == "--address")
      settings.Where.Address = value;
    else if (name == "--listen")
      settings.Where.Interface = value;
    else if (name == "--port")
      settings.Port = Engine::Parse<int>(value).value_or(-1);
    else if (name == "--certificate")
      settings.Where.Certificate = value;
    else if (name == "--key")
      settings.Where.Key = value;
    else if (name == "--data")
      settings.Folder = value;
    else if (name == "--logins")
      settings.RoomLogins = std::chrono::seconds(Engine::Parse<int>(value).value_or(0));
    else
      throw std::invalid_argument("there is no option " + name);
  }
  if (settings.Port < 0 || settings.Port >= 65535) throw std::invalid_argument("there is no such port");
  if (settings.RoomLogins < 10s) throw std::invalid_argument("a login has to be good for 10 seconds at least");
  if (settings.Where.Certificate.empty() != settings.Where.Key.empty())
    throw std::invalid_argument("a certificate and its key go together");
  if (settings.Where.Address == "0.0.0.0" || settings.Where.Address == "::")
    throw std::invalid_argument("players cannot reach that address: it belongs behind --listen");
  const auto isThisMachine = [](const std::string& name) { return name == "127.0.0.1" || name == "localhost" || name == "::1"; };
  if (!settings.Where.IsSecure() && !(isThisMachine(settings.Where.Address) && isThisMachine(settings.Where.ListensOn())))
    throw std::invalid_argument("games speak to another machine only over TLS, so an address needs --certificate and --key");
  settings.BrokerPort = settings.Port == 0 ? 0 : settings.Port + 1;
  return settings;
}

void Serve(SharedServer::Settings settings) {
  // Blocked before the first thread starts, so that they come to this one.
  sigset_t endings;
  sigemptyset(&endings);
  for (const int ending : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endings, ending);
  sigprocmask(SIG_BLOCK, &endings, nullptr);

  Engine::AllowManyFiles();
  const Engine::FolderClaim claim(settings.Folder);  // two servers over the same records would keep their players' rooms apart

  // The dates of records pass through local time, which has one hour twice where summer time ends.
  setenv("TZ", "UTC", 1);
  Engine::Content::Open({"content"});
  Engine::Localization::Use("en");
  SharedServer server(settings);
  std::cout << "The server runs, with its data in " << settings.Folder.native() << ". Players join with\n\n    ./play --server "
            << server.Url() << "\n\nA second one on the same machine adds --profile NAME.\n";
  if (settings.Where.IsSecure()) std::cout << "For a certificate of your own making, they add --trust with a copy of it.\n";
  std::cout << "Ctrl-C ends it." << std::endl;

  int ending = 0;
  sigwait(&endings, &ending);
}

}  // namespace

int main(int count, char** arguments) {
  if (count > 1 && (arguments[1] == std::string_view("--help") || arguments[1] == std::string_view("-h"))) {
    std::cout << usage;
    return 0;
  }
  try {
    Serve(Read(std::span(arguments, static_cast<std::size_t>(count)).subspan(1)));
    return 0;
  } catch (const std::invalid_argument& error) {
    std::cerr << error.what() << "; --help lists what there is\n";
    return 2;
  } catch (const Engine::FolderTaken&) {
    std::cerr << "Another server runs with this data already. A second one needs a --data folder and a --port of its own.\n";
    return 1;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
