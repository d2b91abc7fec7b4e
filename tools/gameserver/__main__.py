"""A game server for one machine, to try every screen with: python3 tools/gameserver --help"""
import sys

# Python keeps no copies of the modules: a full device would cut them off, and each later start fail on them. That of this file
# has so few bytes that it is written whole or not at all.
sys.dont_write_bytecode = True
import start  # noqa: E402

start.main()
