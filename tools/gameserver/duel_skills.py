"""What the skills of duellists do."""

def chosen(duel, fighter):
    return None


def use(duel, fighter, skill, helper=None):
    """Does what a skill says, and writes the round."""


def changes(fighter):
    """What his buffs add to his values, in ten-thousandths."""
    return {}


def end_round(duel):
    """What buffs do after each action."""


def calm(duel):
    """Ends the buffs of an earlier duel."""
    return []


def is_held(duel, fighter):
    return False
