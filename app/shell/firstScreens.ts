// The code of the home screen and the agenda. The build makes one file of it, which the page can ask for ahead.
import '../home/Home';
import '../agenda/AgendaContainer';
