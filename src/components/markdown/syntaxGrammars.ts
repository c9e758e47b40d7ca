/** The languages that agents write most, with their grammars. Loads when code is first shown. */
import { refractor } from 'refractor';
import dart from 'refractor/dart';
import docker from 'refractor/docker';
import graphql from 'refractor/graphql';
import jsx from 'refractor/jsx';
import nginx from 'refractor/nginx';
import powershell from 'refractor/powershell';
import protobuf from 'refractor/protobuf';
import scala from 'refractor/scala';
import toml from 'refractor/toml';
import tsx from 'refractor/tsx';

for (const grammar of [dart, docker, graphql, jsx, nginx, powershell, protobuf, scala, toml, tsx]) {
  refractor.register(grammar);
}

export { refractor };
